"""What stands in the windows of items: the armour stand, and the niches for a customer and a keeper."""
from kit import C, spark
from parts import sheet, well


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


sheet('items', [[('stand', 140, 188, None, stand), ('mirror', 144, 296, None, mirror), keeper('counter', 98, 432, 130),
    keeper('workshop', 144, 400, 52)]], 'sheets')
