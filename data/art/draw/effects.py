"""Effects as strips of frames: each function draws around 0,0 for t from 0 to 1."""
import random
import xml.etree.ElementTree as xml
from concurrent.futures import ProcessPoolExecutor
from math import cos, pi, sin
from kit import light, mix, shade, spark
from icons import EDGE
from puppet import raster, save_xml, words

ease = lambda t: 1 - (1 - t) ** 3
bell = lambda t: max(0., sin(pi * min(max(t, 0), 1)))
late = lambda t, a=.5: 1 if t < a else max(0., 1 - (t - a) / (1 - a))
LAMP, HEAL, COLD, PINK = '#ffba45', '#7fdc6c', '#8ee6ea', '#e08aff'


def glow(s, x, y, r, c, a=.8):
    if r > .2 and a > .01: s.dot(x, y, r, s.r((light(c, .75), 0, round(a, 3)), (c, .4, round(a * .5, 3)), (c, 1, 0.0)))
def ring(s, r, w, c, a=1., y=0, flat=1.):
    if r > .2 and w > .1: s.oval(0, y, r, r * flat, 'none', stroke=c, stroke_width=round(w, 2), opacity=round(a, 3))
def star(s, x, y, r, c='#fffbe6', a=1., pinch=.2, edge=None):
    if r > .3: s.path(spark(x, y, r, pinch), c, opacity=round(a, 3), stroke=edge, stroke_width=1.6 if edge else None)
def rays(s, n, r0, r1, w, c, a=1., turn=0, seed=0):
    dice = random.Random(seed)
    for i in range(n):
        q, k = i * 2 * pi / n + turn, dice.uniform(.7, 1.15) if seed else 1
        s.path('M%.1f,%.1f L%.1f,%.1f L%.1f,%.1fZ' % (r0 * cos(q - w), r0 * sin(q - w), r1 * k * cos(q), r1 * k * sin(q), r0 * cos(q + w), r0 * sin(q + w)), c, opacity=round(a, 3))
def cloud(s, puffs, a=1.):
    """Lumps (x, y, r, colour) that grow together: first every dark side, then every body, then every light."""
    puffs = [p for p in puffs if p[2] > .6]
    with s.group(opacity=round(a, 3)):
        for dx, dy, k, tone in ((0, .12, 1.06, lambda c: shade(c, .42)), (-.04, -.02, .92, lambda c: c), (-.18, -.24, .58, lambda c: light(c, .25)), (-.28, -.38, .26, lambda c: light(c, .55))):
            for x, y, r, c in puffs: s.dot(round(x + dx * r, 1), round(y + dy * r, 1), round(k * r, 1), tone(c))
def scatter(n, seed): dice = random.Random(seed); return [(dice.uniform(0, 2 * pi), dice.uniform(.5, 1), dice.uniform(0, 1)) for _ in range(n)]


def slash(s, t):
    """A crescent that opens and thins out."""
    a, b = -2.0 + 2.6 * ease(max(0, t * 1.5 - .5)), -2.0 + 3.6 * ease(min(1, t * 1.9 + .12))
    for r, w, c, k in ((56, 27, LAMP, .45), (55, 20, '#ffe08a', .8), (54, 11, '#fffdf2', 1)):
        n, w = 18, w * (1 - .5 * t)
        q = [a + (b - a) * i / n for i in range(n + 1)]
        out = ['%.1f,%.1f' % (r * cos(v), r * .86 * sin(v)) for v in q]
        inn = ['%.1f,%.1f' % ((r - w * bell(i / n * .86 + .1)) * cos(v), (r - w * bell(i / n * .86 + .1)) * .86 * sin(v)) for i, v in enumerate(q)]
        s.path('M' + ' L'.join(out + inn[::-1]) + 'Z', c, opacity=round(k * late(t, .6), 3))
    star(s, 54 * cos(b), 46 * sin(b), 15 * late(t, .3))


def hit(s, t):
    glow(s, 0, 0, 52 * ease(t), LAMP, .7 * late(t, .3)); rays(s, 8, 9 + 26 * t, 16 + 44 * ease(t), .17 * (1 - t * .7), '#fff0b8', late(t, .55), .3, 3)
    star(s, 0, 0, 36 * bell(t * .8 + .25), '#fffdf2', late(t, .4), .22)
    for a, r, k in scatter(7, 5): s.dot(round(56 * r * ease(t) * cos(a), 1), round(56 * r * ease(t) * sin(a) + 14 * t * t, 1), round(3.4 * (1 - t) + .3, 1), '#ffd05a', opacity=late(t, .6))


def critical(s, t):
    glow(s, 0, 0, 62 * ease(t), '#ff6a2c', .8 * late(t, .4)); ring(s, 18 + 42 * ease(t), 9 * (1 - t), '#ffb03a', late(t, .4)); rays(s, 12, 6 + 26 * t, 30 + 34 * ease(t), .15 * (1 - t * .6), '#ff8a2c', late(t, .5), .1, 6); rays(s, 8, 5 + 18 * t, 22 + 34 * ease(t), .13 * (1 - t * .6), '#fff3b8', late(t, .5), .4, 9)
    star(s, 0, 0, 44 * bell(t * .75 + .25), '#fffdf2', late(t, .5), .26)


def heal(s, t):
    glow(s, 0, 30, 46, HEAL, .4 * bell(t))
    for i, (a, r, k) in enumerate(scatter(9, 4)):
        u = (t * 1.5 - k * .5)
        if 0 < u < 1:
            x, y, q = 44 * (a / pi - 1), 52 - 100 * u, (5 + 7 * r) * bell(u)
            if i % 2: s.path('M%.1f,%.1f h%.1f v%.1f h%.1f v%.1f h%.1f v%.1f h%.1f v%.1f h%.1f v%.1f h%.1f v%.1fz' % (x - q * .36, y - q, q * .72, q * .64, q * .64, q * .72, -q * .64, q * .64, -q * .72, -q * .64, -q * .64, -q * .72, q * .64, -q * .64), '#eaffd8', stroke='#3f9a4a', stroke_width=2, stroke_linejoin='round', opacity=round(bell(u), 2))
            else: star(s, x, y, q, '#eaffd8', bell(u), .24)


def levelup(s, t):
    s.path('M-%.1f,62 L-%.1f,-62 H%.1f L%.1f,62Z' % (26 * bell(t * .9 + .1), 34 * bell(t * .9 + .1), 34 * bell(t * .9 + .1), 26 * bell(t * .9 + .1)), s.v(('#fff0b8', 0, 0.0), ('#ffd05a', .5, .5 * bell(t)), ('#fff6cf', 1, .85 * bell(t))))
    for k in (0, .25): u = min(max(t * 1.3 - k, 0), 1); ring(s, 50 * ease(u), 5 * (1 - u), '#ffe08a', bell(u), 50 - 66 * u, .3)
    for a, r, k in scatter(12, 8):
        u = t * 1.4 - k * .4
        if 0 < u < 1: star(s, 44 * (a / pi - 1), 56 - 112 * u, 10 * r * bell(u), '#fffdf2', 1, .22)
    y = 22 - 34 * ease(t); s.path('M0,%.1f l26,26 h-13 v20 h-26 v-20 h-13z' % (y - 30), s.v('#fffbe0', LAMP, '#c9761d'), stroke=EDGE, stroke_width=2.6, stroke_linejoin='round', opacity=round(bell(t) ** .5, 2))


def cast(s, t):
    """Lies on the ground and turns."""
    a, q = bell(t) ** .4, 2 * pi * t / 4
    glow(s, 0, 0, 62, '#7a8cff', .45 * a)
    for r, w in ((58, 3.4), (50, 1.6), (27, 2.4)): ring(s, r, w + 3.4, '#4a45b8', a * .7); ring(s, r, w, '#e6ebff', a)
    for k in range(2): s.path('M' + ' L'.join('%.1f,%.1f' % (50 * cos(q + k * pi / 3 + i * 2 * pi / 3), 50 * sin(q + k * pi / 3 + i * 2 * pi / 3)) for i in range(3)) + 'Z', stroke='#8f9cff', stroke_width=3, opacity=round(a, 2))
    for i in range(6): star(s, 54 * cos(-q + i * pi / 3), 54 * sin(-q + i * pi / 3), 7, '#ffffff', a)
    star(s, 0, 0, 22, '#ffffff', a, .16)


def arrow(s, t):
    k = 5 * sin(2 * pi * t)
    s.path('M-62,0 L-8,-%.1f V%.1fZ' % (5 + k * .3, 5 + k * .3), s.across(('#fff', 0, 0.0), ('#fff6d8', 1, .7)))
    for d, c, w in (('M-34,0 H44', EDGE, 8), ('M-34,0 H44', '#d9b98a', 3.6)): s.path(d, stroke=c, stroke_width=w, stroke_linecap='round')
    s.path('M60,0 L40,-9 L44,0 L40,9Z', '#c4d4da', stroke=EDGE, stroke_width=2.2, stroke_linejoin='round'); s.path('M-30,0 l-12,-9 h-10 l8,9 l-8,9 h10z', '#e2574a', stroke=EDGE, stroke_width=2.2, stroke_linejoin='round')


def bolt(s, t):
    glow(s, 14, 0, 44, '#a86aff', .8)
    for i in range(7): u = (i / 7 + t) % 1; s.dot(round(8 - 64 * u, 1), round(9 * sin(i * 2.2 + 2 * pi * t), 1), round(13 * (1 - u), 1), mix('#e0c8ff', '#7a4fd0', u), opacity=round((1 - u) * .8, 2))
    s.dot(16, 0, 18, s.r('#ffffff', '#d8b0ff', '#7a3fd0', at=(.6, .4, .65))); star(s, 18, 0, 22 + 5 * sin(2 * pi * t), '#ffffff', .95)


def explosion(s, t):
    glow(s, 0, 0, 64, '#ff8a2c', .9 * late(t, .25))
    hot = lambda k: mix(mix('#fff0a8', '#f5702a', min(1, t * 1.6 + .5 * k)), '#574a4e', min(1, max(0, t * 1.9 - .9 + .4 * k)))
    cloud(s, [(46 * r * (k ** .5) * ease(t) * cos(a), 46 * r * (k ** .5) * ease(t) * sin(a) * .85 - 14 * t, (9 + 13 * r) * bell(t * .7 + .22), hot(k)) for a, r, k in sorted(scatter(24, 12), key=lambda e: -e[2])], late(t, .6))
    if t < .5: star(s, 0, 0, 60 * bell(t * 1.6 + .2), '#fffdf2', 1, .34); s.dot(0, 0, round(26 * (1 - t * 2), 1), '#ffffff')
    for a, r, k in scatter(8, 3): s.dot(round(62 * r * ease(t) * cos(a), 1), round(62 * r * ease(t) * sin(a) + 20 * t * t, 1), round(3 * (1 - t) + .3, 1), '#ffe08a')


def appears(s, t):
    """Dark smoke wells up from a ring."""
    ring(s, 50 * ease(t), 7 * (1 - t), '#c06aff', late(t, .5), 40, .36); glow(s, 0, 30, 50 * bell(t), '#8a3fd0', .7)
    cloud(s, [(40 * r * cos(a) * (1 - u * .4), 44 - 84 * u * r, 18 * r * bell(u), mix('#7a559c', '#2c2440', u)) for a, r, k in scatter(16, 7) for u in (min(max(t * 1.4 - k * .4, 0), 1),)], .92)
    for x in (-9, 9): star(s, x, -8, 9 * bell(t * 1.3 - .2), '#ffd05a')


def dies(s, t):
    cloud(s, [(40 * r * ease(t) * cos(a), 16 + 28 * r * ease(t) * sin(a) - 22 * t, (9 + 9 * k) * bell(t * .85 + .13), mix('#f4ead2', '#a8a0b0', t)) for a, r, k in scatter(14, 9)], late(t, .45))
    y = 4 - 46 * ease(t); a = bell(t * .9 + .1) ** .6
    s.path('M-13,%.1f a13,13 0 0 1 26,0 q0,9 -5,10 v6 h-16 v-6 q-5,-1 -5,-10z' % y, '#fdf6e6', stroke=EDGE, stroke_width=2.4, stroke_linejoin='round', opacity=round(a, 2))
    for x in (-5, 5): s.dot(x, round(y + 1, 1), 3.4, EDGE, opacity=round(a, 2))


def joins(s, t):
    w = 30 * (1 - ease(t)) + 4; s.path('M-%.1f,-64 H%.1f L%.1f,52 H-%.1fZ' % (w, w, w * .8, w * .8), s.v(('#8ec8ff', 0, 0.0), ('#d8f0ff', .7, .9 * late(t, .4)), ('#ffffff', 1, late(t, .4)))); ring(s, 56 * ease(t), 8 * (1 - t), '#a8dcff', 1, 50, .3); ring(s, 36 * ease(t), 5 * (1 - t), '#ffffff', 1, 50, .3)
    for a, r, k in scatter(10, 2): star(s, 50 * r * cos(a) * ease(t), 44 - 70 * t * r, 9 * k * bell(t), '#eaf8ff')


def leaves(s, t): w = 4 + 22 * bell(t); s.path('M-%.1f,-64 H%.1f L%.1f,52 H-%.1fZ' % (w * .6, w * .6, w, w), s.v(('#ffffff', 0, .8 * bell(t)), ('#ffe7b0', .6, .7 * bell(t)), ('#ffba45', 1, .1))); ring(s, 50 * (1 - t), 5, '#ffe08a', bell(t), 50, .3); [star(s, 34 * (a / pi - 1) * (1 - t), 50 - 110 * t * r, 9 * k * bell(t), '#fffbe6') for a, r, k in scatter(12, 6)]


def taken(s, t): glow(s, 0, 0, 40 * bell(t), LAMP, .7); ring(s, 36 * ease(t), 5 * (1 - t), '#fff0b8', 1); [star(s, 44 * ease(t) * r * cos(a), 44 * ease(t) * r * sin(a), 10 * (1 - t) * r, '#fffbe6') for a, r, k in scatter(9, 15)]; star(s, 0, -20 * t, 26 * bell(t * .9 + .1), '#ffffff', 1, .2)
def dust(s, t): cloud(s, [(-10 - 44 * r * ease(t) * abs(cos(a)), 20 - 22 * t * r * k, (6 + 9 * k) * bell(t * .85 + .14), '#d9c8a8') for a, r, k in scatter(9, 21)], .85 * late(t, .3))


def stun(s, t):
    """Goes round above the head."""
    at = sorted((sin(2 * pi * (t / 3 + i / 3)), i) for i in range(3))
    s.oval(0, 0, 38, 11, 'none', stroke='#fff0b8', stroke_width=2, opacity=.4)
    for y, i in at:
        x, r = 38 * cos(2 * pi * (t / 3 + i / 3)), 12 + 3 * y
        s.path('M' + ' L'.join('%.1f,%.1f' % (x + (r if k % 2 == 0 else r * .46) * sin(k * pi / 5), 11 * y - (r if k % 2 == 0 else r * .46) * cos(k * pi / 5)) for k in range(10)) + 'Z', s.d('#fffbe0', '#ffd05a', '#e08a1c'), stroke=EDGE, stroke_width=2.2, stroke_linejoin='round')


def freeze(s, t):
    """Grows, stays, breaks."""
    k, b = ease(min(1, t * 2.4)), max(0, (t - .7) / .3)
    glow(s, 0, 20, 50 * k, COLD, .5 * (1 - b))
    for x, h, w, q in ((-30, 58, 15, -14), (30, 62, 16, 13), (-14, 92, 19, -5), (15, 84, 19, 6), (0, 46, 18, 0)):
        with s.group(transform='translate(%.1f %.1f) rotate(%.1f)' % (x * (1 + b * .8), 54 + b * 12, q * (1 + 2 * b)), opacity=round(.86 * (1 - b), 2)):
            h *= k; s.path('M-%d,0 L-%.1f,-%.1f L0,-%.1f L%.1f,-%.1f L%d,0Z' % (w, w * .8, h * .7, h + 1, w * .8, h * .7, w), s.d('#ffffff', '#a8ecf4', '#3f9ac4'), stroke='#1f4a68', stroke_width=2.4, stroke_linejoin='round'); s.path('M-%.1f,-4 L-%.1f,-%.1f' % (w * .5, w * .4, h * .66 + 4), stroke='#fff', stroke_width=3, stroke_linecap='round', opacity=.8)


def poison(s, t):
    q = 2 * pi * t
    cloud(s, [(38 * r * cos(a) + 5 * sin(q + a), 14 + 20 * r * sin(a) + 4 * cos(q + a * 2), 14 + 5 * k + 2.4 * sin(q + a * 3), mix('#8ac24a', '#6a3f8c', k * .6)) for a, r, k in scatter(16, 31)], .72)
    for a, r, k in scatter(6, 14): u = (t + k) % 1; s.dot(round(34 * cos(a), 1), round(20 - 62 * u, 1), round(5 * bell(u), 1), '#d8ff9a', stroke='#3f6a24', stroke_width=1.4, opacity=round(bell(u), 2))


def jewels(s, t):
    """Eight colours, not a time: one frame is one piece."""
    c = ('#e2574a', '#4c9df0', '#66bf5e', '#ffcf4a', '#b274ea', '#ff9d3f', '#8ee6ea', '#f4ead2')[round(t * 7)]; s.path('M-10,-5 L-5,-12 H5 L10,-5 L0,12Z', s.d(light(c, .6), c, shade(c, .4)), stroke=EDGE, stroke_width=2.2, stroke_linejoin='round'); s.path('M-10,-5 H10 M-4,-5 L0,11 M4,-5 L0,11', stroke='#fff', stroke_width=1, opacity=.5); s.path('M-6,-7 l3,-3', stroke='#fff', stroke_width=2.4, stroke_linecap='round')


def quest(s, t):
    """Not a time either: a grey, a red and a green call, a grey and a green question."""
    i = round(t * 4); c = ('#9fb0b3', '#f0604a', HEAL, '#9fb0b3', HEAL)[i]
    if i % 3: glow(s, 0, 0, 30, c, .5)
    shapes = 'M-7,-25 H7 L4.6,5 H-4.6Z' if i < 3 else 'M-13,-12 Q-14,-26 0,-26 Q15,-26 14,-12 Q13,-4 5,0 V6 H-5 V-4 Q5,-8 5,-13 Q4,-17 0,-17 Q-4,-17 -4.6,-12Z', 'M0,10 a6.4,6.4 0 1 1 -.1,0z'
    for d in shapes: s.path(d, EDGE, stroke=EDGE, stroke_width=6, stroke_linejoin='round')
    for d in shapes: s.path(d, s.v(light(c, .6), c, shade(c, .25)))


def pointer(s, t): s.path('M0,52 L-34,10 H-15 V-36 H15 V10 H34Z', s.v('#fffbe0', LAMP, '#c9761d'), stroke=EDGE, stroke_width=5, stroke_linejoin='round')


def flame(s, t):
    q = 2 * pi * t
    glow(s, 0, 14, 50, '#ff8a2c', .55 + .08 * sin(2 * q))
    for k, c, edge in ((1, '#e8561e', '#8a2a14'), (.72, '#ffa22e', None), (.42, '#fff3b8', None)):
        for x, h, p in ((-17, 50, 0), (17, 56, 2.1), (0, 84, 4.2)):
            x, w, h, lean = x * k, 15 * k + 2, h * k * (1 + .13 * sin(q + p)), 8 * k * sin(q + p + 1.2)
            s.path('M%.1f,44 C%.1f,44 %.1f,%.1f %.1f,%.1f C%.1f,%.1f %.1f,44 %.1f,44Z' % (x * .4, x - w * 1.7, x - w, 44 - h * .55, x + lean, 44 - h, x + w * .5, 44 - h * .55, x + w * 1.9, x * .4), c, stroke=edge, stroke_width=1.6 if edge else None)
    for a, r, k in scatter(5, 17): u = (t + k) % 1; s.dot(round(22 * cos(a) + 5 * sin(6 * u + a), 1), round(-4 - 54 * u, 1), round(2.6 * bell(u), 1), '#ffd05a')


# These are white, and take their colour where they are used.
def halo(s, t): s.dot(0, 0, 62, s.r(('#fff', 0, 1.0), ('#fff', .35, .45), ('#fff', .7, .1), ('#fff', 1, 0.0)))
def shock(s, t): ring(s, 14 + 44 * ease(t), 10 * (1 - t) + 1, '#ffffff', late(t, .3)); ring(s, 6 + 40 * ease(t * .7), 3 * (1 - t), '#ffffff', .6 * late(t, .3))
def side(s, t): ring(s, 52, 10, '#ffffff', .25); ring(s, 52, 5, '#ffffff'); s.dot(0, 0, 50, s.r(('#fff', .4, 0.0), ('#fff', 1, .4)))


def motes(s, t):
    for a, r, k in scatter(7, 11):
        u = (t + k) % 1; x, y = 46 * cos(a) + 5 * sin(2 * pi * u + a), 46 * r * sin(a) + 14 - 28 * u
        glow(s, round(x, 1), round(y, 1), 9 * bell(u), '#ffffff', .7); star(s, x, y, 5 * bell(u), '#ffffff')


def mist(s, t):
    for a, r, k in scatter(14, 23): s.oval(round(31 * r * cos(a), 1), round(20 * r * sin(a), 1), 22 + round(8 * k), 29 + round(11 * k), s.r(('#fff', 0, .4), ('#fff', .5, .2), ('#fff', 1, 0.0)))


def select(s, t):
    q = 360 * t / 4
    glow(s, 0, 0, 60, LAMP, .25)
    with s.group(transform='rotate(%g)' % q):
        ring(s, 50, 6, EDGE, .55); ring(s, 50, 3.4, LAMP)
        for i in range(4): s.path('M0,-60 L8,-46 L0,-40 L-8,-46Z', '#ffe08a', stroke=EDGE, stroke_width=1.6, transform='rotate(%d)' % (90 * i))


def shadow(s, t): s.dot(0, 0, 60, s.r(('#0a0c14', 0, .8), ('#0a0c14', .55, .62), ('#0a0c14', .82, .2), ('#0a0c14', 1, 0.0)))


# name, function, frame side, frames, seconds, loop, flat on the ground, blend, pivot, size in world units
LIST = (('slash', slash, 128, 8, .28, 0, 0, 'add', (64, 64), 110), ('hit', hit, 128, 8, .3, 0, 0, 'add', (64, 64), 70), ('critical', critical, 128, 8, .4, 0, 0, 'add', (64, 64), 110), ('heal', heal, 128, 12, .9, 0, 0, 'mix', (64, 116), 90), ('levelup', levelup, 128, 12, 1.3, 0, 0, 'mix', (64, 116), 130),
    ('cast', cast, 128, 8, 1.2, 0, 1, 'mix', (64, 64), 110), ('arrow', arrow, 128, 4, .2, 1, 0, 'mix', (64, 64), 52), ('bolt', bolt, 128, 6, .36, 1, 0, 'add', (64, 64), 60), ('explosion', explosion, 128, 12, .6, 0, 0, 'mix', (64, 80), 150), ('appears', appears, 128, 12, .8, 0, 0, 'mix', (64, 108), 100), ('dies', dies, 128, 12, .8, 0, 0, 'mix', (64, 90), 80),
    ('joins', joins, 128, 10, .7, 0, 0, 'add', (64, 114), 130), ('leaves', leaves, 128, 10, .7, 0, 0, 'add', (64, 114), 130), ('taken', taken, 128, 8, .45, 0, 0, 'add', (64, 64), 56), ('dust', dust, 128, 8, .45, 0, 0, 'mix', (64, 88), 60), ('stun', stun, 128, 8, .4, 1, 0, 'mix', (64, 64), 50), ('freeze', freeze, 128, 10, 1.5, 0, 0, 'mix', (64, 116), 96),
    ('poison', poison, 128, 8, 1, 1, 0, 'mix', (64, 96), 110), ('jewels', jewels, 32, 8, 0, 0, 0, 'mix', (16, 16), 12), ('quest', quest, 64, 5, 1, 0, 0, 'mix', (32, 44), 34), ('select', select, 128, 8, .8, 1, 1, 'mix', (64, 64), 70), ('shadow', shadow, 128, 1, 0, 0, 1, 'mix', (64, 64), 128),
    ('pointer', pointer, 128, 1, 1, 1, 0, 'mix', (64, 64), 56), ('flame', flame, 128, 8, .6, 1, 0, 'mix', (64, 108), 64), ('halo', halo, 128, 1, 1, 1, 0, 'add', (64, 64), 100), ('shock', shock, 128, 8, .4, 0, 1, 'add', (64, 64), 200),
    ('side', side, 128, 1, 1, 1, 1, 'mix', (64, 64), 74), ('motes', motes, 128, 16, 1.6, 1, 0, 'add', (64, 64), 100), ('mist', mist, 128, 1, 16, 1, 0, 'mix', (64, 64), 256))

# What does not stand at the feet, and what makes no sound.
MORE = dict(slash=dict(aim=1, lift=44, ahead=14), hit=dict(lift=36), critical=dict(lift=36), taken=dict(lift=14), dust=dict(aim=1, lift=6), stun=dict(onHead=1, lift=6),
    explosion=dict(lift=20), **dict.fromkeys(('quest', 'select', 'shadow', 'pointer', 'flame', 'halo', 'shock', 'side', 'motes', 'mist'), dict(sound='')))


def make(row):
    name, draw, side, frames = row[:4]
    across = min(frames, 512 // side)
    def all(s):
        for i in range(frames):
            with s.group(transform='translate(%d %d)' % ((i % across + .5) * side, (i // across + .5) * side), clip_path='url(#%s)' % s.define('<clipPath id="ID"><rect x="-%d" y="-%d" width="%d" height="%d"/></clipPath>' % (side // 2, side // 2, side, side))): draw(s, i / frames if row[5] else i / 7 if frames == 8 and side < 128 else (i + .55) / frames)
    raster(all, across * side, -(-frames // across) * side).save('../Scene/effects/%s.png' % name, optimize=True)


if __name__ == '__main__':
    with ProcessPoolExecutor() as pool: list(pool.map(make, LIST))
    root = xml.Element('effects')
    for name, _, side, frames, seconds, loop, flat, blend, pivot, size in LIST:
        xml.SubElement(root, 'effect', name=name, picture=name + '.png', frame=words(side, side), frames=str(frames), length=words(seconds), loop=str(loop), flat=str(flat), blend=blend, pivot=words(*pivot), scale=words(size / side),
            **{key: str(value) for key, value in MORE.get(name, {}).items()})
    save_xml(root, '../Scene/effects/effects.xml')
    print('%d effects' % len(LIST))
