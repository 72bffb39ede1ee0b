import type { PanelExtension, ProvincesContext } from '../../phone/kit/context.ts';

export interface ProvincePanel extends PanelExtension {
  /** A link for a site, or for a sector that the seat may develop; else empty. */
  link(sector: number): string;
}

// stand-in: provinces
export function provincePhone(_ui: ProvincesContext): ProvincePanel {
  return {
    link: () => '',
  };
}
