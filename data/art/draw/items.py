"""What stands in the windows of items: the armour stand, the niches for a customer and a keeper, the special items, and what
flies about at the anvil."""
from kit import C, spark
from parts import balloonTail, sheet, well


def niche(s, x, y, w, h):
    well(s, x, y, w, h)
    s.box(x + 2, y + 2, w - 4, h - 4, 3, s.r('#3d5f6c', '#15232a', at=(.5, .6, .75)))


def stand(s, x, y):
    niche(s, x, y, 140, 188)
    s.path(spark(x + 70, y + 88, 62, .16), C['lantern'], opacity=.12)
    s.oval(x + 70, y + 172, 40, 8, '#05090b', opacity=.42)
    wood, cloth = s.across('#b98a55', '#7a5232'), s.d('#7fa0aa', '#3d5f6c')
    with s.group(transform='translate(%g %g)' % (x + 70, y + 174), stroke=C['line'], stroke_width=1.6, stroke_linejoin='round'):
        s.path('M-4,-130 h8 v122 h-8z', wood)
        s.path('M-28,-2 q2,-11 28,-12 q26,1 28,12 q-28,6 -56,0z', wood)
        s.path('M-50,-113 h100 v8 h-100z', wood)
        for side in (-1, 1): s.dot(side * 51, -109, 6, s.d(C['brassLight'], C['brassDark']))
        s.oval(0, -142, 14, 16, wood)
        s.path('M-10,-122 q10,6 20,0 l20,6 q5,3 3,12 q-4,18 -13,32 q7,14 8,28 q-28,10 -56,0 q1,-14 8,-28 q-9,-14 -13,-32 q-2,-9 3,-12z',
            cloth)
        s.path('M-21,-76 q21,5 42,0 l1,7 q-22,6 -44,0z', C['brass'])
        s.path(spark(0, -97, 10, .25), C['brassLight'], stroke_width=1.2)


def mirror(s, x, y):
    niche(s, x, y, 144, 296)
    s.path(spark(x + 72, y + 138, 66, .16), C['lantern'], opacity=.12)


def keeper(name, w, h, hang):
    """A niche under a lantern."""
    def draw(s, x, y):
        glow, middle = C['lantern'], x + w / 2
        niche(s, x, y, w, h)
        s.oval(middle, y + hang + 26, w / 2 - 2, min(hang + 24, 100), s.r((glow, 0, .5), (glow, .4, .16), (glow, 1, 0.)))
        s.box(middle - 1, y + 2, 2, hang, 0, C['brassDark'])
        with s.group(transform='translate(%g %g)' % (middle, y + hang), stroke=C['line'], stroke_width=1.6, stroke_linejoin='round'):
            s.path('M-13,10 h26 l-4,32 h-18z', s.r('#fff6d8', glow))
            s.path('M-17,11 L-5,0 h10 L17,11z M-11,42 h22 l-3,5 h-16z', C['brass'])
            s.path(spark(0, 26, 9), '#fff', stroke='none')
        s.box(x + 2, y + h - 58, w - 4, 56, 0, s.v(('#0a1115', 0, .15), ('#0a1115', 1, .6)))
    return name, w, h, None, draw


def tail(s, x, y):
    with s.group(transform='translate(%g %g) scale(1 -1)' % (x, y + 10)): balloonTail(s, 0, 0)


def icon(name, *shapes):
    """Shapes are (outline, upper colour, lower colour); with one colour a shape is a line."""
    def draw(s, x, y):
        with s.group(transform='translate(%g %g)' % (x, y), stroke=C['line'], stroke_width=1.6, stroke_linejoin='round', stroke_linecap='round'):
            for outline, *colours in shapes:
                if len(colours) == 2: s.path(outline, s.d(*colours))
                else: s.path(outline, 'none', stroke=colours[0])
    return name, 40, 40, None, draw


def disc(x, y, r): return 'M%g,%g a%g,%g 0 1 0 %g,0 a%g,%g 0 1 0 %g,0z' % (x - r, y, r, r, 2 * r, r, r, -2 * r)


BRASS, LEATHER, STEEL = (C['brassLight'], C['brass']), ('#c98f55', '#7a5232'), ('#c9d6da', '#5f7a86')
PAPER, LIGHT, STEAM = ('#fbf3df', '#d8c3a0'), ('#fff6d8', C['lantern']), '#bccccd'


def tea(name, *glaze):
    return icon(name, ('M28,19 h4 q5,1 3,6 q-2,4 -8,4', glaze[0]), ('M5,33 h28 q-3,4 -14,4 t-14,-4z', *STEEL),
        ('M8,17 h22 q0,16 -11,16 t-11,-16z', *glaze), ('M14,13 q-3,-4 0,-8 M19,13 q3,-5 0,-10 M24,13 q-3,-4 0,-8', STEAM))


def paper(name, *mark):
    return icon(name, ('M8,4 h19 l5,5 v27 h-24z', *PAPER), ('M12,10 h12 M12,14 h16', '#7a5232'), *mark)


def awning(*cloth): return ('M13,25 v7 M27,25 v7', '#7a5232'), ('M14,19 h12 l3,6 q-3,3 -6,0 q-3,3 -6,0 q-3,3 -6,0z', *cloth)


def crystal(level, *colours):
    """With a light for each level."""
    return icon('crystal%d' % level, ('M20,2 l9,8 l-2,15 l-7,6 l-7,-6 l-2,-15z', *colours), ('M11,10 l9,4 l9,-4 M20,14 v17', C['line']),
        *[(disc(5.5 + 6 * i, 35, 2.6), *LIGHT) for i in range(level)])


def flask(name, *brew):
    return icon(name, ('M16,2 h8 v5 h-8z', *LEATHER), ('M15,7 h10 v5 q10,3 10,13 q0,12 -15,12 t-15,-12 q0,-10 10,-13z', *brew),
        ('M13,8 h14 v4 h-14z', *BRASS), (spark(20, 25, 8, .25), *LIGHT))


SUPPLIES = [
    crystal(1, '#d6f5c8', '#4f9a4c'), crystal(2, '#c4e2ff', '#3f74bd'), crystal(3, '#e6ccff', '#7a4bb5'), crystal(4, '#ffe2b0', '#e07a28'),
    flask('great-hp', '#ff8a70', '#b52a26'), flask('great-mp', '#8bbff5', '#2b5a9c'),
    icon('grit', ('M4,26 q8,-5 12,-15 q4,-5 8,0 q4,10 12,15z', '#ffc9cf', '#d9607a'), ('M3,26 h34 q-2,9 -17,9 t-17,-9z', *STEEL),
        ('M19,15 h.5 M23,20 h.5 M15,22 h.5', '#fff')),
    icon('putty', ('M25,17 l7,-13 l4,2 l-6,13z', *LEATHER), ('M8,20 q1,-9 9,-7 q5,-4 9,0 q6,0 6,7z', *PAPER), ('M5,20 h30 v4 h-30z', *BRASS),
        ('M7,24 h26 v9 q-13,5 -26,0z', *STEEL)),
    icon('jelly', ('M4,31 q3,-4 4,-11 q2,-12 12,-12 t12,12 q1,7 4,11 q-3,5 -9,3 q-7,4 -14,0 q-6,2 -9,-3z', '#c9a8ec', '#8a63b8'),
        ('M13,20 q1,-6 6,-7', '#fff')),
    icon('ember', ('M20,2 q10,9 8,19 h-16 q-2,-5 3,-9 q1,3 3,3 q0,-7 2,-13z', '#ffe7a0', '#f2762a'),
        ('M4,28 l5,-9 l11,-3 l11,4 l5,9 l-7,7 l-16,1 l-6,-3z', '#6b5658', '#2f2528'), ('M10,28 l7,-5 l5,5 l8,-4 M22,28 l-2,6', '#ffb245'))]

ICONS = [
    icon('bag', ('M14,11 q0,-7 6,-7 t6,7', C['brass']), ('M8,11 h24 q5,14 2,24 h-28 q-3,-10 2,-24z', *LEATHER),
        ('M8,11 h24 l2,10 q-14,7 -28,0z', '#e0ad72', '#a06e3e'), ('M17,21 h6 v7 h-6z', *BRASS)),
    icon('strongbox', ('M8,33 h5 v4 h-5z M27,33 h5 v4 h-5z', *BRASS), ('M5,6 h30 v28 h-30z', *STEEL), ('M9,10 h22 v20 h-22z', '#7fa0aa', '#3d5f6c'),
        (disc(20, 20, 5.5), *BRASS), ('M20,20 l3,-3', C['line'])),
    tea('tea', '#b5e0a0', '#4f8a3c'), tea('dark-tea', '#cda5f1', '#5b3a8c'),
    icon('horn', ('M4,17 h5 q12,0 19,-11 v28 q-7,-11 -19,-11 h-5z', *BRASS), ('M28,6 q5,14 0,28 q-4,-14 0,-28z', '#7a5232', '#3b2418'),
        ('M34,14 l3,-2 M35,20 h3 M34,26 l3,2', STEAM)),
    icon('bell', ('M18,3 h4 v10 h-4z', *LEATHER), (disc(20, 33, 3.5), *STEEL), ('M6,32 q5,-4 5,-11 q0,-9 9,-9 t9,9 q0,7 5,11z', *BRASS),
        ('M15,24 q0,-8 4,-8', '#fff6d8')),
    paper('pass', ('M20,19 v13 M16,22 h8 M13,27 q1,5 7,5 t7,-5', '#2b5a9c')),
    paper('stall', *awning('#ff8a70', '#c23a2e')), paper('market', *awning('#8bbff5', '#3f74bd')),
    paper('charter', ('M14,18 h12 v7 q0,6 -6,8 q-6,-2 -6,-8z', '#8bbff5', '#3f74bd'), (disc(30, 32, 4.5), '#ff8a70', '#c23a2e')),
    icon('charm', ('M20,10 q-7,-7 0,-7 t0,7', '#e0493c'), ('M12,15 h16 l-2,17 h-12z', *LIGHT), ('M10,16 l7,-7 h6 l7,7z M13,32 h14 l-2,4 h-10z', *BRASS),
        ('M20,28 q-7,-5 -3,-7 q2,-1 3,1 q1,-2 3,-1 q4,2 -3,7z', '#ff8a70', '#e0493c')),
    icon('bottle', ('M29,6 l5,5 l3,-4 l-4,-4z', *LEATHER), ('M27,7 l6,6 l-6,5 q1,5 -2,8 l-10,10 q-2,1 -4,0 l-7,-7 q-1,-2 0,-4 l10,-10 q3,-3 8,-2z',
        '#a8ecdc', '#1f9089'), ('M9,27 l10,-10 l4,4 l-10,10z', *PAPER)),
    icon('robe', ('M14,4 l6,4 l6,-4 l11,11 l-5,6 l-5,-4 l4,20 h-22 l4,-20 l-5,4 l-5,-6z', '#ff8a70', '#a82f3e'), ('M13,18 h14 v4 h-14z', *LIGHT),
        ('M15,5 l7,12 M25,5 l-5,8', '#fff6d8'))]

# White, for the movies to colour.
SPARKS = [('spark', 32, 32, None, lambda s, x, y: s.path(spark(x + 16, y + 16, 15, .2), '#fff')),
    ('ring', 96, 96, None, lambda s, x, y: s.dot(x + 48, y + 48, 47, s.r(('#fff', .75, 0.), ('#fff', .92, 1.), ('#fff', 1, 0.)))),
    ('smoke', 64, 64, None, lambda s, x, y: s.dot(x + 32, y + 32, 31, s.r(('#fff', .3, .9), ('#fff', 1, 0.)))),
    ('shard', 16, 16, None, lambda s, x, y: s.path('M%g,%g l12,4 l-8,9z' % (x + 2, y + 1), '#fff'))]

sheet('items', [ICONS, SUPPLIES, SPARKS + [('tail', 14, 10, None, tail)], [('stand', 140, 188, None, stand), ('mirror', 144, 296, None, mirror), keeper('counter', 98, 432, 130),
    keeper('workshop', 144, 400, 52)]], 'sheets')
