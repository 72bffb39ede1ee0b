"""Cuts the game's typeface to what the game writes with: half the weight, which every first visit waits for.

    pip install fonttools brotli
    python assets/fonts/cut.py        (from the project's folder, after npm ci)
"""
import io

from fontTools import subset
from fontTools.ttLib import TTFont
from fontTools.varLib import instancer

SOURCE = 'node_modules/@fontsource-variable/bricolage-grotesque/files/bricolage-grotesque-latin-standard-normal.woff2'
TARGET = 'classic/bricolage-grotesque.woff2'
# Thinner and larger letters are never set.
AXES = {'wght': (500, 800), 'opsz': (12, 48)}
# As in classic/tokens.css; the system's typeface has the rest.
SIGNS = [
    *range(0x20, 0x7F),
    *range(0xA0, 0x100),
    *(0x152, 0x153, 0x178),
    *range(0x2000, 0x202F),
    *range(0x2030, 0x2039),
    *range(0x203B, 0x2045),
    *(0x20AC, 0x2122, 0x2212),
]


def reopened(font):
    """The tables as they are written, so that the next step finds them whole."""
    font.flavor = None
    file = io.BytesIO()
    font.save(file)
    file.seek(0)
    return TTFont(file)


def fix(value):
    for name in ('XPlaDevice', 'YPlaDevice', 'XAdvDevice', 'YAdvDevice'):
        if value and hasattr(value, name):
            delattr(value, name)


def fix_kerning(font):
    """Pairs keep their distance at every weight and width; its changes took a third of the file."""
    for lookup in font['GPOS'].table.LookupList.Lookup:
        for table in lookup.SubTable:
            table = table.ExtSubTable if table.LookupType == 9 else table
            if table.LookupType != 2:
                continue
            table.ValueFormat1 &= 0x0F
            table.ValueFormat2 &= 0x0F
            pairs = (
                [pair for first in table.PairSet for pair in first.PairValueRecord]
                if table.Format == 1
                else [pair for first in table.Class1Record for pair in first.Class2Record]
            )
            for pair in pairs:
                fix(pair.Value1)
                fix(pair.Value2)


def raise_dots(font):
    """On screens of one pixel a dot, every fourth i and j melted into its stem."""
    for letter in 'ij':
        _stem, dot = font['glyf'][font.getBestCmap()[ord(letter)]].components
        dot.y += 30


font = instancer.instantiateVariableFont(TTFont(SOURCE), AXES)
for glyph in font.getGlyphOrder():
    font['gvar'].variations.setdefault(glyph, [])
font = reopened(font)
fix_kerning(font)

options = subset.Options()
options.hinting = False
options.layout_features = ['kern', 'liga', 'tnum', 'ccmp', 'locl', 'mark', 'mkmk']
cutter = subset.Subsetter(options)
cutter.populate(unicodes=SIGNS)
cutter.subset(font)
raise_dots(font)
font.flavor = 'woff2'
font.save(TARGET)
