"""Pictures of the adventure's windows: the sea chart, quest emblems, count-down, familiars' orders, the tutorial's signs."""
import hound
import icons
import props as p
from kit import C, Svg, light, shade, spark
from parts import GLYPHS, badge, digits, face, glyph, tooltip

GLYPHS.update(
    sword='M14,2 L13.4,5.4 L7.6,11 L9,12.4 L8,13.4 L6,11.6 L3.4,14.2 L1.8,12.6 L4.4,10 L2.6,8 L3.6,7 L5,8.4 L10.6,2.6Z',
    shield='M8,1.6 Q11,3.4 13.6,3.4 Q13.6,11.4 8,14.6 Q2.4,11.4 2.4,3.4 Q5,3.4 8,1.6Z',
    heart='M8,14 Q1.6,9.6 1.6,5.8 A3.3,3.3 0 0 1 8,4.8 A3.3,3.3 0 0 1 14.4,5.8 Q14.4,9.6 8,14Z',
    flag='M3,1.6 h1.8 v.8 h9 l-2.4,3.2 l2.4,3.2 h-9 v5.6 h-1.8z',
    gate='M2.4,14.4 v-7.2 a5.6,5.6 0 0 1 11.2,0 v7.2 h-3.2 v-6.8 a2.4,2.4 0 0 0 -4.8,0 v6.8z',
    people='M5.4,2.6 a2.4,2.4 0 1 1 -.01,0z M.8,13.6 q0,-5.4 4.6,-5.4 q4.6,0 4.6,5.4z M11.4,3.8 a2,2 0 1 1 -.01,0z M11.2,13.6 q0,-3 -1.4,-4.6 q5.4,-1.6 5.4,4.6z',
    gift='M2,5.4 h5.2 v2.6 h-5.2z M8.8,5.4 h5.2 v2.6 h-5.2z M3,8.8 h4.2 v5.4 h-4.2z M8.8,8.8 h4.2 v5.4 h-4.2z M8,4.8 Q3,5 4.2,2.2 Q6.4,.8 8,4.8 Q9.6,.8 11.8,2.2 Q13,5 8,4.8Z')

ISLANDS = (  # middle, radii, colours of top and side, and what stands there
    (402, 80, 72, 34, '#3f6a5e', '#2c3440', ((p.pine(), -44, -2, .17), (p.pine(), 20, -14, .17), (p.mushrooms(), -10, -8, .18), (p.menhir(), 46, 6, .16))),
    (62, 96, 36, 17, '#7d868c', '#3c4450', ((p.arch('#5d6c7c', '#b274ea'), 0, -6, .17),)),
    (216, 122, 84, 38, '#a5673f', '#5b3a2c', ((p.pillar('#85766a', False, None), -54, -8, .16), (p.pillar(), -28, -18, .16), (p.kiln, 44, -2, .2), (p.pots(), 44, 22, .13))),
    (104, 280, 84, 38, '#79ae55', '#7d6a4c', ((p.pine('#3f7a5a'), -54, -6, .19), (p.tree('#7fae4c'), 54, 0, .16), (p.arch('#b3ac94', '#8ee6ea'), -8, -10, .25),
        (p.rocks('#a3a294', '#7fae4c'), 44, 22, .12), (p.banner('#e08a3c'), -34, 18, .13))),
    (372, 284, 50, 22, '#dcc48e', '#8a7450', ((p.crates, 30, 2, .14), (p.rocks(), -30, 4, .13))))
QUESTS = 'sword', 'scroll', 'chest', 'key', 'shield', 'gem', 'coin', 'helm', 'bow', 'staff', 'ring', 'tonic'
FORMATIONS = ((8, 3), (3.5, 12), (12.5, 12)), ((2.5, 8), (8, 8), (13.5, 8)), ((8, 2.5), (8, 8), (8, 13.5)), ((3.5, 4), (12.5, 4), (8, 13))


def placed(s, x, y, scale=1): return s.group(transform='translate(%g %g) scale(%g)' % (x, y, scale))


def island(s, x, y, rx, ry, top, side, things):
    edge = 'M%g,%g c0,%g %g,%g %g,%g s%g,%g %g,%g s%g,%g %g,%g s%g,%g %g,%gz' % (x - rx, y, -ry * .7, rx * .4, -ry * 1.1, rx * .9, -ry, rx * 1.1, 0, rx * 1.1, ry * .9,
        -rx * .4, ry * 1.1, -rx * .9, ry * 1.1, -rx * 1.1, -ry * .1, -rx * 1.1, -ry)
    with placed(s, 0, 12):
        s.path(edge, stroke='#bfeef0', stroke_width=20, stroke_opacity=.16)
        s.path(edge, stroke='#e6fbff', stroke_width=7, stroke_opacity=.5)
        s.path(edge, side, stroke='#17100e', stroke_width=1.6)
    with placed(s, 0, 6): s.path(edge, side)
    s.path(edge, s.d(light(top, .2), top, shade(top, .2)), stroke='#17100e', stroke_width=1.6)
    for draw, dx, dy, scale in things:
        with placed(s, x + dx, y + dy, scale): draw(s)


def chart(s):
    s.box(0, 0, 488, 364, 0, s.v('#1f5d70', '#2f8792'))
    for i in range(44): s.path('M%d,%d q5,-4 10,0 q5,4 10,0' % (i * 197 % 466, 4 + i * 83 % 356), stroke='#bfeef0', stroke_opacity=.28, stroke_width=1.4, stroke_linecap='round')
    for way in 'M132,260 Q116,190 176,156', 'M260,136 Q320,136 360,100':
        s.path(way, stroke='#ffe7ae', stroke_width=3, stroke_dasharray='1 8', stroke_linecap='round')
    for row in ISLANDS: island(s, *row)


def cellar(s):
    s.box(0, 0, 216, 120, 0, s.v('#141a26', '#2c3440'))
    for draw, x, y, scale in (p.pillar('#5d6c7c', False, None), 40, 108, .3), (p.arch('#5d6c7c', '#b274ea'), 108, 110, .4), (p.brazier(), 178, 110, .3):
        with placed(s, x, y, scale): draw(s)


def niche(s):
    s.box(0, 0, 232, 296, 3, s.r('#3d5f6c', '#15232a', at=(.5, .6, .75)))
    with s.group(clip_path='url(#%s)' % s.define('<clipPath id="ID"><rect width="232" height="296"/></clipPath>')):
        for turn in range(0, 360, 30): s.path('M0,0 L-22,-220 h44z', C['lantern'], opacity=.07, transform='translate(116 148) rotate(%d)' % turn)


def count(s, number):
    s.dot(62, 62, 61, C['line'], opacity=.62); s.dot(62, 62, 54, stroke=C['raised'], stroke_width=6)
    if number: s.dot(62, 62, 54, stroke=C['lantern'], stroke_width=6, stroke_dasharray='%d 400' % (34 * number), stroke_linecap='round', transform='rotate(-90 62 62)')
    digits(s, 38, 26, str(number), 'critical', 2)


def emblem(s, item):
    s.dot(24, 24, 23.5, C['line']); s.dot(24, 24, 22, s.v('#3d5f6c', C['body']), stroke=C['lit'])
    with placed(s, 6, 6, .9): icons.every()['item-' + item](s)


def disc(s, state):
    with s.group(clip_path='url(#%s)' % s.define('<clipPath id="ID"><circle cx="18" cy="18" r="18"/></clipPath>')): face(s, 0, 0, 36, 36, state, r=18)


def pointer(s):
    s.dot(26, 26, 26, s.r((C['lantern'], 0, .7), (C['lantern'], 1, 0.)))
    s.path('M26,40 l-12,-24 l12,5 l12,-5z', s.v('#ffe3a2', C['lantern']), stroke=C['line'], stroke_width=1.6, stroke_linejoin='round')


def rank(s):
    s.dot(50, 50, 50, s.r((C['lantern'], 0, .55), (C['lantern'], 1, 0.)))
    with placed(s, 5, 5, 2.5): badge(s, 0, 0)


def rule(s):
    s.path('M0,10 H146 M174,10 H320', stroke=C['brass'], stroke_width=2); s.path(spark(160, 10, 9), C['lantern'])


def paw(s):
    for x, y, rx, ry in (20, 27, 9, 7.5), (8, 17, 3.6, 4.6), (15.5, 10, 3.8, 5), (24.5, 10, 3.8, 5), (32, 17, 3.6, 4.6):
        s.oval(x, y, rx, ry, s.v('#d9f0f5', '#7fb0c8'), stroke=C['line'], stroke_width=1.4)


def taming(s):
    s.box(0, 0, 40, 40, 4, s.r(light('#1f9089', .34), ('#1f9089', .55), shade('#1f9089', .6), at=(.4, .36, .8)))
    with placed(s, 4, 4, .8): paw(s)


def order(s, name):
    s.dot(18, 18, 17.5, C['line']); s.dot(18, 18, 16, s.v('#3d5f6c', C['body']), stroke=C['lantern'], stroke_width=1.6)
    with placed(s, 7.6, 7.4, 1.3): glyph(s, 0, 0, name, C['text'])


def pictures():
    """(name, width, height, draw, insets)"""
    yield 'chart', 488, 364, chart, None
    yield 'niche', 232, 296, niche, None
    yield 'cellar', 216, 120, cellar, None
    for number in range(10): yield 'count-%d' % number, 124, 124, lambda s, n=number: count(s, n), None
    yield 'rank', 100, 100, rank, None
    yield 'pointer', 52, 52, pointer, None
    for i, item in enumerate(QUESTS): yield 'QuestIcon%02d' % (i + 1), 48, 48, lambda s, item=item: emblem(s, item), None
    yield 'paw', 40, 40, paw, None
    yield 'skill-tame', 40, 40, taming, None
    yield 'hint', 40, 40, lambda s: tooltip(s, 0, 0, 40, 40, C['lantern']), (8, 8, 8, 8)
    for state in 'normal', 'hover', 'pressed', 'disabled': yield 'round-' + state, 36, 36, lambda s, state=state: disc(s, state), None
    yield 'hint-tail', 20, 12, lambda s: s.path('M1,0 l9,10 l9,-10', '#0e181d', stroke=C['lantern'], stroke_width=1.2), None
    yield 'chosen', 16, 16, lambda s: s.box(1, 1, 14, 14, 4, stroke=C['lantern'], stroke_width=2), (6, 6, 6, 6)
    yield 'rule', 320, 20, rule, None
    yield 'experience', 16, 16, lambda s: s.path(spark(8, 8, 7, .3), C['xp'], stroke=C['line']), None
    for name in 'sword', 'shield', 'heart', 'flag', 'people', 'gift': yield 'glyph-' + name, 16, 17, lambda s, name=name: glyph(s, 0, 0, name, C['text']), None
    yield 'glyph-gate', 16, 17, lambda s: glyph(s, 0, 0, 'gate', '#2a1806'), None
    for i, places in enumerate(FORMATIONS):
        yield 'formation-%d' % (i + 1), 16, 16, lambda s, places=places: [s.dot(x, y, 2.3, C['text']) for x, y in places], None
    for name in 'sword', 'flag', 'shield', 'heart', 'minus': yield 'order-' + name, 36, 36, lambda s, name=name: order(s, name), None
    yield 'hound', 40, 40, hound.face, None


if __name__ == '__main__':
    s, x, y, shelf = Svg(1024, 768), 0, 0, 0
    for name, w, h, draw, insets in pictures():
        if x + w > 1024: x, y, shelf = 0, y + shelf + 2, 0
        with s.cell(name, x, y, w, h, insets), placed(s, x, y): draw(s)
        x, shelf = x + w + 2, max(shelf, h)
    s.save('backdrops/adventure.svg')
