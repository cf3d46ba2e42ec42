"""What lies over a stage: numbers, words of a fight, the minimap with its grounds, arrows."""
import xml.etree.ElementTree as xml
from kit import C, NUMBERS, spark
from parts import NUMBER_STYLES, badge, digits, glyph, sheet

NUMBER_STYLES.update(mana=(1, ('#e4f4ff', '#5fb2f0'), '#0c2540'), others=(1, ('#dfe7ea', '#9fb0b3'), '#1b2c34'),
    lingering=(1, ('#f6e0ff', '#b274ea'), '#2a1240'))
GOLD, EMBER, FROST = ('#ffffff', '#ffe7b8', '#ffba45'), ('#fff3a6', '#ffb52e', '#f2562a'), ('#ffffff', '#bfe6ff', '#5fb2f0')
PRAISE = ('GOOD', 'NICE', 'GREAT', 'SUPER', 'BRILLIANT', 'AMAZING', 'RADIANT', 'LEGENDARY')
WATER = dict(quay='#1d3c44', steps='#1f4456', kiln='#2b2422', hushwood='#12242c', tidering='#1d3550', sandbank='#1f4456', uppervault='#1c2230', deepvault='#1c1a34')


def row_of_digits(name, style, scale):
    """Ten cells of one size side by side."""
    k = NUMBER_STYLES[style][0] * scale
    w, h = round(17 * k), round(24 * k)
    def draw(s, x, y):
        for i in range(10): digits(s, x + i * w + .5 * k, y, str(i), style, scale)
    return 'digits-' + name, 10 * w, h, None, draw


def word(name, words, w, h, size, ramp, at='middle'):
    def draw(s, x, y):
        with s.group(transform='translate(%g %g) skewX(-10)' % (x + dict(middle=w / 2, start=4, end=w - 8)[at], y + h / 2 + size * .36)):
            s.text(0, 0, words, size, s.v(*ramp), True, at, size / 4.5, NUMBERS)
    return name, w, h, None, draw


def glow(name, w, h, colour, alpha):
    return name, w, h, None, lambda s, x, y: s.box(x, y, w, h, 0, s.r((colour, 0, alpha), (colour, .5, alpha / 2), (colour, 1, 0.)))


def strip(name, w, h):
    return name, w, h, None, lambda s, x, y: s.box(x, y, w, h, 0, s.across((C['line'], 0, 0.), (C['line'], .2, .66), (C['line'], .8, .66),
        (C['line'], 1, 0.)))


def streak(s, x, y):
    fade = lambda c, a: s.across((c, 0, 0.), (c, .3, a), (c, 1, a))
    s.box(x, y + 8, 205, 36, 0, fade(C['line'], .6))
    for top in (7, 44): s.box(x, y + top, 205, 1, 0, fade(C['lantern'], .9))


def frame(s, x, y):
    """Of the minimap, which is seen through its hole."""
    def ring(inset, r, paint):
        w, h = 170 - 2 * inset - 2 * r, 169 - 2 * inset - 2 * r
        corner = lambda dx, dy: 'a%g,%g 0 0 1 %g,%g' % (r, r, dx * r, dy * r)
        s.path('M%g,%g h%g %s v%g %s h%g %s v%g %sz M%g,%g h160 v140 h-160z' % (x + inset + r, y + inset, w, corner(1, 1), h, corner(-1, 1),
            -w, corner(-1, -1), -h, corner(1, -1), x + 5, y + 24), paint, fill_rule='evenodd')
    ring(1, 7, C['line']); ring(2, 6, s.v(C['brass'], C['brassDark'])); ring(3, 5, C['line'])
    s.box(x + 4, y + 4, 162, 19, 4, s.v('#3d5f6c', '#263d47'))


def folded(s, x, y):
    for inset, paint in ((1, C['line']), (2, s.v(C['brass'], C['brassDark'])), (3, C['line']), (4, s.v('#3d5f6c', '#263d47'))):
        s.box(x + inset, y + inset, 170 - 2 * inset, 27 - 2 * inset, 8 - inset, paint)


def ground(stage):
    """The stage from above, in the middle of 160 x 140."""
    def draw(s, x, y):
        root = xml.parse('../Scene/stages/%s.xml' % stage).getroot()
        k = 160 / float(root.get('width'))
        low = y + (140 + float(root.get('depth')) * k) / 2
        def areas(kind, **paint):
            for e in root.findall(kind):
                left, z, w, d = map(float, e.get('area').split())
                s.box(x + left * k, low - (z + d) * k, w * k, d * k, 2, **paint)
        s.box(x, y, 160, 140, 0, WATER[stage])
        areas('walk', stroke='#141f22', stroke_width=5); areas('walk', stroke='#d9cfa4', stroke_width=2)
        areas('walk', fill='#8d8a72'); areas('block', fill='#5d5c50')
    return 'map-' + stage, 160, 140, None, draw


def ring(name, colour):
    def draw(s, x, y):
        s.dot(x + 16, y + 16, 13, stroke=C['line'], stroke_width=5, stroke_opacity=.6); s.dot(x + 16, y + 16, 13, stroke=colour, stroke_width=3)
    return 'ping-' + name, 32, 32, None, draw


def arrow(way):
    """From straight up, clockwise in eighths."""
    def draw(s, x, y):
        with s.group(transform='translate(%g %g) rotate(%d)' % (x + 36, y + 36, way * 45), stroke=C['line'], stroke_width=3, stroke_linejoin='round'):
            s.path('M0,-30 L24,-2 L10,-2 L10,26 L0,20 L-10,26 L-10,-2 L-24,-2Z', s.v('#fff3a6', C['lantern'], C['lanternDark']))
    return 'arrow-%d' % way, 72, 72, None, draw


def awning(name, colour):
    def draw(s, x, y):
        for i in range(11):
            s.path('M%g,%g h15.8 v26 a7.9,7 0 0 1 -15.8,0z' % (x + 1 + i * 15.8, y + 2), '#8f2f26' if i % 2 else colour, stroke='#3a2c1b')
    return name, 176, 38, None, draw


def blow(name, picture, colour):
    def draw(s, x, y):
        s.dot(x + 118, y + 12, 11, C['line'], opacity=.75); glyph(s, x + 110, y + 4, picture, colour)
    return name, 132, 24, None, draw


def large_badge(s, x, y):
    with s.group(transform='translate(%g %g) scale(1.5)' % (x, y)): badge(s, 0, 0)


def star(s, x, y): s.path(spark(x + 24, y + 24, 21, .3), s.v('#fff3a6', C['lantern']), stroke=C['line'], stroke_width=2)


def daze(s, x, y): s.box(x, y, 64, 48, 0, s.r(('#2a1240', .1, 0.), ('#2a1240', .55, .8), at=(.5, .5, .72)))


sheet('hud', [
    [row_of_digits(k, k, 1) for k in ('normal', 'hurt', 'heal', 'mana')],
    [row_of_digits(k, k, .8) for k in ('others', 'lingering')] + [row_of_digits('air', 'mana', .9), row_of_digits('small', 'normal', .6)],
    [row_of_digits('combo', 'normal', 2.75), row_of_digits('tenth', 'critical', 2.75 / 1.5)],
    [word('critical', 'CRITICAL', 120, 28, 19, EMBER), word('miss', 'MISS', 68, 26, 17, FROST), word('combo', 'COMBO', 104, 48, 21, GOLD, 'start'),
        word('air', 'AIR HIT', 88, 24, 16, FROST, 'start'), ('streak', 205, 52, None, streak), glow('combo-glow', 96, 56, C['lantern'], .55)],
    [word('praise-%d' % i, w, 200, 36, 24, GOLD if i < 4 else EMBER) for i, w in enumerate(PRAISE[:4])],
    [word('praise-%d' % i, w, 200, 36, 24, EMBER) for i, w in enumerate(PRAISE[4:], 4)],
    [glow('burst', 128, 56, '#ffd27a', .9), strip('strip', 128, 18), awning('awning', '#c8473a'), awning('awning-lit', '#f0705a'),
        blow('dealt', 'sword', C['lantern']), blow('taken', 'shield', C['danger']), ('star', 48, 48, None, star), ('daze', 64, 48, None, daze)],
    [('minimap', 170, 169, None, frame), ('minimap-folded', 170, 27, None, folded)] + [ground(stage) for stage in WATER],
    [arrow(way) for way in range(8)],
    [ring(*kind) for kind in (('goal', C['lantern']), ('alarm', C['danger']), ('here', C['focus']))]
    + [('camera', 46, 33, None, lambda s, x, y: s.box(x + 1, y + 1, 44, 31, 2, stroke='#fff', stroke_width=1.5)),
        ('outline', 8, 8, '2 2 2 2', lambda s, x, y: s.box(x + .5, y + .5, 7, 7, stroke='#fff'))]
    + [('badge', 54, 54, None, large_badge), ('fill-new', 16, 4, '3 2 3 2', lambda s, x, y: s.box(x, y, 16, 4, 2, '#e6f5b8', opacity=.5))]], 'sheets')
