"""A hound's pieces around their joints, wild or with a collar, and its face for buttons."""
from kit import shade
from wardrobe import EDGE, ink, seam, shine


def stare(x=9, r=5.4, iris='#3b2418', angry=False, glow=None):
    """Two eyes around 0,0."""
    def paint(s):
        for k, q in ((-x, r), (x, r * .86)):
            if glow: s.path('M%g,-2 q%g,-5 %g,0 q-%g,7 %g,0z' % (k - q - 1, q + 1, 2 * q + 2, q * .5, -2 * q - 2), glow, stroke=EDGE, stroke_width=1.8); continue
            s.oval(k, 0, q, q * 1.35, '#1a0f12'); s.oval(k + .4, q * .5, q * .62, q * .62, iris); s.dot(k - q * .28, -q * .5, q * .4, '#fff'); s.dot(k + q * .3, q * .6, q * .2, '#fff', opacity=.8)
        if angry: s.path('M%g,%g L%g,%g M%g,%g L%g,%g' % (-x - r - 3, -r - 6, -x + r, -r, x + r + 2, -r - 6, x - r + 1, -r), stroke=EDGE, stroke_width=3.6, stroke_linecap='round')
    return paint


def hound(collar=None):
    c, b, coral = ('#2f9a90', '#f0ece0', '#ffd27a') if collar else ('#3f7391', '#cfe0da', '#ff8a6a')
    def body(s):
        ink(s, ('M-62,-8 Q-60,-32 -30,-32 Q10,-24 44,-36 Q64,-34 62,-6 Q58,22 28,22 Q0,10 -26,22 Q-58,24 -62,-8Z', c)); s.path('M-50,8 Q-24,6 0,4 Q30,14 52,2 Q44,20 28,20 Q0,9 -26,20 Q-44,20 -50,8Z', b, opacity=.8)
        ink(s, *[('M%g,-28 L%g,%g L%g,-27Z' % (x, x - 10, -46 - k, x + 14), coral) for x, k in ((-46, 0), (-26, 6), (-6, 4), (14, 8))], pen=1.8); shine(s, 'M-52,-14 Q-44,-24 -28,-25', 3, .4)
    def mane(s): ink(s, ('M-26,-16 L-34,-36 L-14,-32 L-10,-54 L6,-38 L24,-52 L26,-30 L42,-26 L32,-10 L36,8 L20,6 L14,26 L0,14 L-14,24 L-16,6 L-32,4Z', b)); seam(s, 'M-14,-14 l8,10 M4,-24 l2,12 M20,-14 l-6,10 M0,2 l2,8', 2, .4)
    def head(s):
        ink(s, ('M-14,-26 L-30,-58 L4,-40Z', shade(c, .15)), ('M-22,-4 Q-24,-42 10,-42 Q28,-42 36,-26 L64,-18 Q72,-12 66,-2 Q48,6 24,6 Q-16,14 -22,-4Z', c)); ink(s, ('M2,-38 L-2,-68 L22,-42Z', c)); ink(s, ('M58,-20 q11,-1 10,8 q-8,3 -12,-2z', '#1f2c38'), pen=1.4)
        s.path('M24,4 Q48,5 64,-3 Q54,-10 36,-8 Q14,-6 24,4Z', b, opacity=.85); seam(s, 'M26,3 Q48,4 64,-4', 2.2, .9); s.path('M34,2 l4,10 l5,-10z M50,1 l3,9 l5,-11z', '#fff', stroke=EDGE, stroke_width=1.4); shine(s, 'M-10,-28 Q0,-36 12,-36', 3, .45)
    def jaw(s): ink(s, ('M-16,-4 Q16,2 44,-2 Q44,10 24,14 Q-6,16 -16,-4Z', shade(c, .15))); s.path('M0,1 Q20,5 40,1 Q34,8 18,8Z', '#c9485a')
    def thigh(big): return lambda s: ink(s, ('M%g,-8 Q0,-20 %g,-6 Q%g,18 9,35 Q0,40 -9,34 Q%g,16 %g,-8Z' % (-14 * big, 15 * big, 15 * big, -15 * big, -14 * big), c))
    def shin(s): ink(s, ('M-8,-4 Q0,-9 8,-4 L7,22 Q20,24 20,34 H-9 Q-10,20 -8,-4Z', c)); s.path('M-8,24 Q4,22 16,26 L19,33.6 H-8.6Z', b, opacity=.8); seam(s, 'M12,33 v-4.6 M6,33 v-4.6', 1.7, .7)
    def tail(s): ink(s, ('M10,8 Q-22,18 -46,-4 Q-66,-26 -58,-54 Q-44,-44 -40,-48 Q-34,-18 -14,-10 Q2,-8 12,-8Z', c)); ink(s, ('M-60,-34 Q-62,-44 -58,-54 Q-44,-44 -40,-48 Q-38,-38 -34,-30 L-42,-34 L-46,-26 L-52,-34Z', b), pen=1.6)
    front, back_leg = thigh(1), thigh(1.25)
    def back(s):
        mane(s)
        if not collar: return
        ink(s, ('M-20,-30 Q4,-6 34,-14 L38,-2 Q2,8 -32,-18Z', collar)); shine(s, 'M-16,-22 Q4,-6 28,-8', 2.2, .5)
        ink(s, ('M4,0 L14,0 L18,12 L9,19 L0,12Z', '#fff3b8'), pen=1.8)
    return {'Body': body, 'Back': back, 'Head': head, 'Jaw': jaw, 'Eyes': stare(8, 4.6, glow='#8ee6ea' if collar else '#ffe26a'), 'Tail': tail, 'LegA': front, 'LegB': back_leg, 'LegC': front, 'LegD': back_leg, 'ShinA': shin, 'ShinB': shin, 'ShinC': shin, 'ShinD': shin}


def face(s):
    """At 40 x 40."""
    parts = hound('#ffba45')
    with s.group(transform='translate(17.8 29.5) scale(.29)'):
        for part, x, y in ('Back', -20, 4), ('Jaw', 14, 2), ('Head', 0, 0), ('Eyes', 20, -16):
            with s.group(transform='translate(%g %g)' % (x, y)): parts[part](s)
