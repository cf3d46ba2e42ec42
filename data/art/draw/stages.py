"""The stages: ground that repeats, a far strip, props in one picture, and the scene file that puts them in place."""
import random
import sys
import xml.etree.ElementTree as xml
from concurrent.futures import ProcessPoolExecutor
from math import cos, pi, sin
import props as p
from kit import Svg, light, mix, shade, spark
from puppet import atlas, cut, raster, save_xml, words

TILE = 512


def around(draw, wide, high, y=True):
    """Repeats every mark beyond the edges, so that the pictures can be laid side by side."""
    part = Svg(wide, high)
    draw(part)
    def all(s):
        s.defs.update(part.defs)
        mark, deep = [], 0
        for line in part.body:
            mark.append(line)
            deep += line.startswith('<g') - line.startswith('</g')
            if deep: continue
            for i in (-1, 0, 1):
                for j in (-1, 0, 1) if y else (0,): s('<g transform="translate(%d %d)">' % (i * wide, j * high), *mark, '</g>')
            mark = []
    return all


def clouds(s, dice, colours, n=26, r=(50, 130), alpha=(.08, .2)):
    soft = s.blur(18)
    for _ in range(n):
        k = dice.uniform(*r)
        s.oval(dice.uniform(0, TILE), dice.uniform(0, TILE), k, k * dice.uniform(.5, 1), dice.choice(colours), opacity=round(dice.uniform(*alpha), 2), filter=soft)


def paving(colours, joint, nx=8, ny=10, gap=3, jitter=8, moss=None, heat=None, seed=4, shine=.16):
    """Flags in rows; corners are shared, so the joints run on."""
    def paint(s):
        dice = random.Random(seed)
        if joint: s.box(0, 0, TILE, TILE, 0, joint)
        w, h = TILE / nx, TILE / ny
        cut = [[(dice.uniform(-jitter, jitter), dice.uniform(-3, 3)) for _ in range(nx)] for _ in range(ny)]
        for j in range(ny):
            for i in range(nx):
                a, b = cut[j][i][0] + (j % 2) * w / 2, cut[j][(i + 1) % nx][0] + (j % 2) * w / 2
                if not joint and dice.random() < .08: continue
                x0, x1, y0, y1 = i * w + a + gap, (i + 1) * w + b - gap, j * h + gap, (j + 1) * h - gap
                c = mix(dice.choice(colours), dice.choice(colours), dice.random())
                q = [(x + dice.uniform(-2.4, 2.4), y + dice.uniform(-2.4, 2.4)) for x, y in ((x0, y0), (x1, y0), (x1, y1), (x0, y1))]
                d = 'M%.1f,%.1f L%.1f,%.1f L%.1f,%.1f L%.1f,%.1fZ' % tuple(v for k in q for v in k)
                s.path(d, shade(c, .3), stroke=shade(c, .3), stroke_width=6, stroke_linejoin='round', transform='translate(0 2.6)')
                s.path(d, s.d(light(c, .1), c, shade(c, .1)), stroke=c, stroke_width=5, stroke_linejoin='round')
                s.path('M%.1f,%.1f L%.1f,%.1f' % (q[0][0], q[0][1] - 2, q[1][0], q[1][1] - 2), stroke='#fff', stroke_width=2, stroke_linecap='round', opacity=shine)
                if dice.random() < .3:
                    x, y = dice.uniform(x0 + 8, x1 - 8), dice.uniform(y0 + 8, y1 - 8)
                    s.path('M%.1f,%.1f l%.1f,%.1f l%.1f,%.1f' % (x, y, dice.uniform(-12, 12), dice.uniform(4, 12), dice.uniform(-9, 9), dice.uniform(3, 9)), stroke=shade(c, .5), stroke_width=1.8, stroke_linecap='round', opacity=.45)
                if heat and dice.random() < .12: s.path('M%.1f,%.1f L%.1f,%.1f' % (x0, y1 + 4, x1, y1 + 4), stroke=heat, stroke_width=4, opacity=.75, stroke_linecap='round')
        if moss:
            for _ in range(46):
                x, y, r = dice.uniform(0, TILE), round(dice.uniform(0, ny)) * h, dice.uniform(5, 13)
                s.path(p.blob(dice, x, y, r * 1.5, r * .6), mix(moss, shade(moss, .3), dice.random()), opacity=.75)
        if joint: clouds(s, dice, (light(colours[0], .4), shade(colours[0], .6)), 16)
    return paint


def meadow(base, blades, n=620, dots=(), seed=5, leafs=0):
    def paint(s):
        dice = random.Random(seed)
        s.box(0, 0, TILE, TILE, 0, base)
        clouds(s, dice, (light(base, .25), shade(base, .3), blades[0]), 34, (40, 110), (.1, .3))
        for _ in range(n):
            x, y, l = dice.uniform(0, TILE), dice.uniform(0, TILE), dice.uniform(5, 13)
            s.path('M%.1f,%.1f q%.1f,%.1f %.1f,%.1f' % (x, y, dice.uniform(-2, 2), -l * .6, dice.uniform(-5, 5), -l), stroke=dice.choice(blades), stroke_width=round(dice.uniform(1.6, 3), 1), stroke_linecap='round', opacity=round(dice.uniform(.3, .7), 2))
        for _ in range(leafs): s.oval(dice.uniform(0, TILE), dice.uniform(0, TILE), dice.uniform(4, 9), dice.uniform(2, 4), dice.choice(blades), opacity=.6)
        for c in dots:
            for _ in range(9): s.dot(dice.uniform(0, TILE), dice.uniform(0, TILE), round(dice.uniform(2, 3.6), 1), c, opacity=.9)
    return paint


def sand(base, seed=6, comb=True, pebbles=30):
    def paint(s):
        dice = random.Random(seed)
        s.box(0, 0, TILE, TILE, 0, base)
        clouds(s, dice, (light(base, .3), shade(base, .28)), 30, (40, 120), (.1, .26))
        if comb:
            for i in range(16):
                y, a = i * 32 + 9, dice.uniform(0, 6.3)
                s.path('M0,%.1f' % (y + 5 * sin(a)) + ' '.join('L%d,%.1f' % (x, y + 5 * sin(a + x * 2 * pi / 256)) for x in range(16, TILE + 1, 16)), stroke=shade(base, .3), stroke_width=2.4, opacity=.22)
                s.path('M0,%.1f' % (y + 3 + 5 * sin(a)) + ' '.join('L%d,%.1f' % (x, y + 3 + 5 * sin(a + x * 2 * pi / 256)) for x in range(16, TILE + 1, 16)), stroke='#fff', stroke_width=1.6, opacity=.16)
        for _ in range(pebbles):
            x, y, r = dice.uniform(0, TILE), dice.uniform(0, TILE), dice.uniform(2, 6)
            s.oval(x + 1, y + 1.6, r, r * .7, shade(base, .6), opacity=.35); s.oval(x, y, r, r * .7, light(base, dice.uniform(.1, .4)))
    return paint


def water(s):
    dice = random.Random(4)
    s.box(0, 0, TILE, TILE, 0, '#27667a')
    clouds(s, dice, ('#2f7c8a', '#205568'), 24, (50, 130), (.2, .4))
    for _ in range(46): s.path('M%d,%d q20,-7 40,0' % (dice.uniform(0, TILE), dice.uniform(0, TILE)), stroke='#f2fff0', stroke_width=4, opacity=round(dice.uniform(.2, .5), 2), stroke_linecap='round')


def planks(c, seed=3):
    def paint(s):
        dice = random.Random(seed)
        s.box(0, 0, TILE, TILE, 0, shade(c, .7))
        for j in range(8):
            k, at = mix(c, shade(c, .3), dice.random()), dice.uniform(0, TILE)
            s.box(0, j * 64 + 2, TILE, 59, 0, s.v(light(k, .12), k, shade(k, .18)))
            s.path('M%.1f,%d v60' % (at, j * 64 + 2), stroke=shade(c, .7), stroke_width=4)
            for q in (-9, 9): s.dot(at + q, j * 64 + 14, 2.6, '#3a3230'); s.dot(at + q, j * 64 + 50, 2.6, '#3a3230')
            for i in range(3):
                y = j * 64 + 13 + i * 16
                s.path('M0,%d' % y + ' '.join('L%d,%.1f' % (x, y + 3 * sin(j + i + x * 2 * pi / 512)) for x in range(32, TILE + 1, 32)), stroke=shade(k, .4), stroke_width=1.8, opacity=.35)
    return paint


# ---- far strips: 1024 wide, they repeat from left to right and stand on the far edge of the ground ----

WIDE, HIGH = 1024, 384


def ridge(s, dice, y, high, n, c, base=HIGH, **a):
    """A line of hills that ends as it begins."""
    rows = [(k, dice.uniform(.2, .6), dice.uniform(0, 6.3)) for k in range(1, n)]
    line = ' '.join('L%d,%.1f' % (x, y - high * sum(w / k ** .6 * sin(f + k * 2 * pi * x / WIDE) for k, w, f in rows)) for x in range(0, WIDE + 1, 8))
    s.path('M0,%d %s L%d,%dZ' % (base, line, WIDE, base), c, **a)


def far_sea(s):
    dice = random.Random(8)
    s.box(0, 0, WIDE, HIGH, 0, s.v('#5fa3b4', '#a8cfc4', '#f4dfae', '#fbe6b4'))
    for _ in range(15): x, y, w = dice.uniform(0, WIDE), dice.uniform(16, 130), dice.uniform(50, 130); s.oval(x, y, w, w * .13, '#fff6dc', opacity=.55); s.oval(x - w * .1, y - w * .08, w * .55, w * .12, '#fffdf0', opacity=.6)
    ridge(s, dice, 196, 16, 7, '#a9bdb0'); ridge(s, dice, 218, 12, 9, '#7fa39c')
    s.box(0, 232, WIDE, HIGH - 232, 0, s.v('#bfe0cc', '#5fabb0', '#2f7482', '#235c6c'))
    for _ in range(90): y = 236 + dice.random() ** 1.4 * 140; k = (y - 232) / 150; s.path('M%d,%d q%d,-3 %d,0' % (dice.uniform(0, WIDE), y, 8 + 18 * k, 16 + 36 * k), stroke='#f2fff0', stroke_width=round(1 + 2 * k, 1), opacity=round(.25 + .3 * dice.random(), 2), stroke_linecap='round')
    for x, y, k, c in ((610, 286, .4, '#e8b84a'), (310, 294, .46, '#f4ead2'), (900, 322, .62, '#3f74bd'), (120, 336, .72, '#c9483c'), (500, 352, .7, '#4f8a6c')):
        with s.group(transform='translate(%d %d) scale(%g)' % (x, y, k)):
            p.ink(s, ('M-3,-10 V-136 H3 V-10Z M-32,-10 V-100 H-27 V-10Z', '#6e4a34'), ('M6,-128 Q54,-92 50,-30 Q24,-40 6,-34Z', c), ('M-6,-124 Q-40,-90 -26,-40 Q-16,-44 -6,-40Z', '#f4ead2'), ('M-34,-94 Q-62,-70 -54,-34 Q-44,-38 -34,-36Z', c), ('M-70,-22 H70 Q64,8 46,14 H-42 Q-60,8 -70,-22Z', '#7a4a30'), ('M-72,-26 H74 V-16 H-70Z', '#d9a441'), pen=1.8)
            s.path('M-60,14 Q0,24 60,14', stroke='#eafff8', stroke_width=4, opacity=.6, stroke_linecap='round')


def far_cliffs(s):
    dice = random.Random(12)
    s.box(0, 0, WIDE, HIGH, 0, s.v('#4f9cc4', '#8fc8d8', '#d8ecd2', '#fdf3cc'))
    for _ in range(14):
        x, y, w = dice.uniform(0, WIDE), dice.uniform(40, 250), dice.uniform(46, 90)
        for dx, dy, k in ((-.6, .06, .5), (0, -.16, .7), (.55, .02, .55), (0, .1, .9)): s.oval(x + dx * w, y + dy * w, w * k * .6, w * k * .3, '#fffdf2', opacity=.7)
    s.box(0, 318, WIDE, HIGH - 318, 0, s.v('#d6f0e0', '#6fb8bc', '#3f8f9a'))
    for _ in range(40): x, y = dice.uniform(0, WIDE), dice.uniform(324, 356); s.path('M%d,%d h%d' % (x, y, dice.uniform(10, 34)), stroke='#fbfff4', stroke_width=1.8, opacity=.6, stroke_linecap='round')
    for x, y, k in ((330, 150, .5), (800, 170, .56), (120, 262, .42), (300, 284, .25), (520, 268, .46), (700, 288, .24), (920, 274, .38)):
        with s.group(transform='translate(%d %d) scale(%g)' % (x, y, k)):
            s.path('M-96,0 Q-60,26 -40,70 Q-16,112 0,132 Q20,96 44,66 Q64,22 96,0Z', s.v('#a3a894', '#7a8c8c', '#9fc0c0')); s.path('M-104,4 Q-70,-26 0,-26 Q74,-26 104,4 Q60,18 30,8 Q0,20 -34,8 Q-70,18 -104,4Z', s.v('#9cc46a', '#5f9a58'))
            s.path('M46,-18 v-46 h22 v46z M42,-62 l15,-20 l15,20z', '#f4ead2'); s.path('M42,-62 l15,-20 l15,20z', '#c9603c'); s.path('M60,4 q3,50 -3,96', stroke='#e6fbff', stroke_width=7, opacity=.75, stroke_linecap='round')
            for tx, h in ((-50, 30), (-24, 46), (10, 36)): s.path('M%d,-18 l-13,0 l14,-%d l14,%dz' % (tx, h, h), '#3f7a5a')
    ridge(s, dice, 362, 9, 9, '#7fae68'); ridge(s, dice, 374, 6, 12, '#5f9148')


def far_kilns(s):
    dice = random.Random(4)
    s.box(0, 0, WIDE, HIGH, 0, s.v('#2a2030', '#5c3038', '#b8583a', '#f09a4a')); ridge(s, dice, 150, 40, 8, '#4a2c38'); ridge(s, dice, 180, 24, 10, '#38242e')
    for x in (90, 560, 800): s.path('M%d,170 q-14,-50 10,-84 q24,-34 -6,-84 h60 q-8,50 -20,84 q-14,40 4,84z' % x, '#1c1620', opacity=.35)
    s.box(0, 190, WIDE, HIGH - 190, 0, '#4f4644')
    for j, y in enumerate(range(196, HIGH, 24)):
        for i in range(16): s.box(i * 64 + 32 * (j % 2) + 2, y, 60, 21, 3, mix('#6c5f58', '#4a4040', dice.random()))
    s.box(0, 178, WIDE, 18, 0, '#85766a'); s.box(0, 192, WIDE, 5, 0, '#2c2426')
    for x in range(128, WIDE, 256):
        lit = x in (128, 640); s.path('M%d,%d v-96 a56,56 0 0 1 112,0 v96z' % (x - 56, HIGH), '#8a7a6c', stroke='#1c1618', stroke_width=3)
        s.path('M%d,%d v-92 a42,44 0 0 1 84,0 v92z' % (x - 42, HIGH), s.r('#ffe9a8', '#f5923a', '#8a2a1c', at=(.5, .95, .85)) if lit else '#1a1418', stroke='#1c1618', stroke_width=3)
        if lit: s.path('M%d,%d V%d M%d,%d V%d M%d,%d V%d' % (x - 21, HIGH, 262, x, HIGH, 250, x + 21, HIGH, 262), stroke='#2a1c1e', stroke_width=6); p.glow(s, x, 330, 130, '#ff8a2c', .5)
    for x in range(0, WIDE + 1, 256): s.box(x - 22, 160, 44, HIGH - 160, 3, s.across('#9a8a7a', '#74675e', '#463c3c'), stroke='#1c1618', stroke_width=3); s.box(x - 29, 148, 58, 17, 3, '#ab9a88', stroke='#1c1618', stroke_width=3)


def far_wood(s):
    dice = random.Random(21)
    s.box(0, 0, WIDE, HIGH, 0, s.v('#0c1a2c', '#14304a', '#1f5060', '#2f7474')); s.dot(700, 96, 150, s.r(('#d8f6ff', 0, .5), ('#8ee6ea', .3, .2), ('#8ee6ea', 1, 0.0))); s.dot(700, 96, 40, '#eefbff', opacity=.95); s.dot(712, 88, 34, '#d8eef6', opacity=.5)
    for c, n, w, a in (('#1c4a58', 20, 13, .8), ('#163a4a', 15, 21, .9), ('#10283a', 10, 32, 1)):
        for i in range(n):
            x, k = (i + dice.uniform(.1, .9)) * WIDE / n, dice.uniform(.8, 1.2) * w
            s.path('M%.0f,%d Q%.0f,200 %.0f,-10 H%.0f Q%.0f,200 %.0f,%dZ' % (x - k, HIGH, x - k * .3, x - k * .7, x + k * .6, x + k * .3, x + k, HIGH), c, opacity=a)
            if dice.random() < .6: s.path('M%.0f,%d q%d,-30 %d,-70' % (x, dice.uniform(80, 200), dice.choice((-30, 30)), dice.choice((-56, 56))), stroke=c, stroke_width=round(k * .4), stroke_linecap='round', opacity=a)
    for _ in range(40): s.oval(dice.uniform(0, WIDE), dice.uniform(-16, 40), dice.uniform(50, 110), dice.uniform(18, 40), dice.choice(('#0e2436', '#12304a', '#0c1e30')), opacity=.9)
    for _ in range(34): x, y = dice.uniform(0, WIDE), dice.uniform(130, 350); s.dot(x, y, 10, s.r(('#a8fff0', 0, .7), ('#4fc9d8', 1, 0.0))); s.dot(x, y, 1.8, '#f0fffb')
    ridge(s, dice, 362, 10, 10, '#0e2a34')


def far_vault(broken=False):
    """Brick under low arches; in the broken one the roots have found their way in."""
    def paint(s):
        dice = random.Random(9 + broken)
        s.box(0, 0, WIDE, HIGH, 0, s.v('#0c101a', '#1c2430', '#2c3644'))
        for j, y in enumerate(range(40, HIGH, 24)):
            for i in range(16): s.box(i * 64 + 32 * (j % 2) + 2, y, 60, 21, 3, mix('#56637a' if broken else '#5d6878', '#38404f', dice.random()))
        s.box(0, 0, WIDE, 210, 0, s.v(('#0c101a', 0, 1.0), ('#0c101a', .5, .7), ('#0c101a', 1, 0.0)))
        for number, x in enumerate(range(128, WIDE, 256)):
            s.path('M%d,%d v-116 a84,80 0 0 1 168,0 v116z' % (x - 84, HIGH), '#76808e', stroke='#10141c', stroke_width=3); s.path('M%d,%d v-114 a68,66 0 0 1 136,0 v114z' % (x - 68, HIGH), '#12151f', stroke='#10141c', stroke_width=3)
            if broken and number % 2:
                p.glow(s, x, 300, 120, '#7a5ad0', .6); d = p.blob(dice, x, 312, 58, 66, 11, .2); s.path(d, s.v('#3a2c6a', '#6a4fb0', '#2a2450'), stroke='#10141c', stroke_width=3)
                for k in range(7): s.path('M%d,%d q%d,-50 %d,-%d' % (x - 76 + k * 25, HIGH + 6, dice.uniform(-26, 26), dice.uniform(-30, 30), dice.uniform(90, 190)), stroke='#2c2838', stroke_width=round(dice.uniform(7, 15)), stroke_linecap='round')
            elif broken: p.glow(s, x, 350, 90, '#4fc9d8', .4); [s.path('M%d,%d v-110' % (x - 48 + 24 * k, HIGH), stroke='#39414e', stroke_width=7) for k in range(5)]; s.box(x - 66, 318, 132, 8, 0, '#39414e')
            else:
                with s.group(transform='translate(%d %d) scale(.72)' % (x, HIGH + 6)): (p.shelf if number % 2 else p.barrels)(s)
                if not number % 2: p.glow(s, x, 250, 70, '#ffb84a', .5); p.ink(s, ('M%d,226 v22' % x, '#39414e', 3), ('M%d,248 h16 l4,22 h-24z' % (x - 8), '#ffd98a'), pen=1.6)
        for x in range(0, WIDE + 1, 256): s.box(x - 24, 96, 48, HIGH - 96, 3, s.across('#98a2ae', '#6a7482', '#3a4250'), stroke='#10141c', stroke_width=3); s.box(x - 32, 84, 64, 18, 3, '#a3acb6', stroke='#10141c', stroke_width=3); s.box(x - 32, HIGH - 26, 64, 26, 3, '#87919e', stroke='#10141c', stroke_width=3)
    return paint


def far_stands(s):
    dice = random.Random(6)
    s.box(0, 0, WIDE, HIGH, 0, s.v('#2d5a86', '#7f9cb0', '#f0b890', '#ffd9a0'))
    for i in range(9): s.oval(dice.uniform(0, WIDE), dice.uniform(10, 70), dice.uniform(60, 130), dice.uniform(6, 14), '#ffe6c0', opacity=.5)
    for j in range(5):
        y = 108 + j * 40; s.box(0, y + 20, WIDE, 24, 0, s.v('#c9ac88', '#8f7560')); s.box(0, y + 20, WIDE, 3, 0, '#ecd6b0')
        for i in range(34):
            if dice.random() < .88:
                x, c = i * WIDE / 34 + dice.uniform(4, 18), dice.choice(('#c9483c', '#3f74bd', '#e0a63e', '#4f8a3c', '#7a4fb0', '#e8e0cc', '#1f9089'))
                up = dice.random() < .25
                if up: s.path('M%.0f,%d l-9,-20 M%.0f,%d l9,-20' % (x - 5, y + 8, x + 5, y + 8), stroke=shade(c, .2), stroke_width=5, stroke_linecap='round')
                s.path('M%.0f,%d q1,-20 11,-20 q10,0 11,20z' % (x - 11, y + 22), shade(c, .18)); s.dot(x, y - 4, 7.4, dice.choice(('#e2b08a', '#a86a48', '#f0cdb0', '#8a5638'))); s.path('M%.0f,%d a7.6,7.6 0 0 1 15.2,0z' % (x - 7.6, y - 5), dice.choice(('#3a2420', '#8c4a24', '#2b2636', '#d9b06a')))
    s.box(0, 312, WIDE, 72, 0, s.v('#a98a6c', '#6e5648')); s.box(0, 306, WIDE, 12, 0, '#e6cfa4', stroke='#1c1618', stroke_width=2.6)
    for x in range(64, WIDE, 128): c = '#c9483c' if x // 128 % 2 else '#3f74bd'; p.ink(s, ('M%d,318 h56 v44 l-28,16 l-28,-16z' % (x - 28), c), pen=1.8); s.path(spark(x, 340, 14, .24), '#ffe7ae')
    for x in range(0, WIDE + 1, 256): s.box(x - 17, 60, 34, 324, 3, s.across('#e0c8a0', '#b3977a', '#77604e'), stroke='#1c1618', stroke_width=2.6); s.box(x - 24, 50, 48, 15, 3, '#ecd6b0', stroke='#1c1618', stroke_width=2.6); p.glow(s, x, 30, 56, '#ffb84a', .6); p.fire(s, x, 52, .8)


# ---- the scenes: x to the right, z away from the viewer, in world units ----

FLAT = .8
SIZE = dict(House=1.05, House2=1.05, Kiln=.85, Trunk=.8, Arch=.85, Gate=.85, Tree=.72, Pine=.75, Pillar=.66, Column=.66, Stall=.62, Stall2=.62, Banner=.66, Red=.66, Blue=.66, Lamp=.58, Menhir=.66, Mushrooms=.66, Caps=.56, Fountain=.62, Board=.6,
    Brazier=.56, Sign=.56, Rocks=.56, Rubble=.56)  # units a pixel, where it isn't .46


def quay():
    # Where Database/Stages/Quay.xml has its shops and the way to the other squares.
    shops = dict(Bank=('coin', '#2f6a8c', 1120, 465), Weapons=('sword', '#8c4a3a', 517, 1036), Armour=('cuirass', '#8c4a3a', 300, 240), Jewellery=('ring', '#2f6a8c', 1230, 475),
        Smithy=('hammer', '#6a4a8c', 540, 240), Laboratory=('scroll', '#6a4a8c', 1060, 605), Alchemy=('tonic', '#6a4a8c', 620, 560), Supplies=('potion-hp', '#3f7a5a', 470, 475), Squares=('flag', '#2f6a8c', 850, 800))
    return dict(size=(1700, 1100), light='#fff4e0', fog='#f4dfae', mist=(1250, 2100, .35), sky='#5fa3b4', far=far_sea, focus=(850, 425),
        ground=paving(('#b9a98c', '#a89a84', '#c4b292', '#9d9686'), '#6f6656', moss='#7f9160'), second=planks('#a37a52'), small=220, patches=[(0, 720, 1700, 150), (0, 0, 1700, 115), (430, 870, 180, 225)], water=(0, 870, 1700, 230),
        props={'Lamp': p.lamp(), 'Crates': p.crates, 'Stall': p.stall(), 'Stall2': p.stall('#2f7a9c', '#7fd0d8'), 'House': p.house(sign=spark(0, 0, 9, .3)), 'House2': p.house('#c4cdb8', '#3f6f8c', tall=0), 'Tree': p.tree('#7fae4c', fruit='#ffb84a'), 'Board': p.board, 'Bollard': p.bollard, 'Arch': p.arch('#b8b09a', '#6fb4ff'), 'Fountain': p.fountain, 'Light': (p.light_pool(a=.3), FLAT, 1), 'Emblem': (p.emblem(), FLAT, 1),
            **{n: (p.mat(c, goods), .56, 1) for n, (goods, c, x, z) in shops.items()}},
        places=''.join('%s %d %d; ' % (n, x, z) for n, (_, _, x, z) in shops.items()) + 'Emblem 850 425 1.3; Arch 1580 390; Arch 120 390; Light 575 655; Light 1155 655; Light 415 235; Light 1315 235; Fountain 850 530; House 230 705; House2 420 720; House2 1290 720; House 1480 705; Lamp 560 670; Lamp 1140 670 -1; Lamp 400 250; Lamp 1300 250 -1; Stall 470 525; Stall2 1230 525; Board 610 655; Tree 110 530; Tree 1600 525 -1; Tree 1090 710; Tree 615 715 -1; Crates 1370 470; Crates 250 395 -1; Crates 960 735; Stall2 517 1085; Bollard 440 880; Bollard 600 880; Bollard 700 830; Bollard 1000 830; Bollard 320 55; Bollard 620 55; Bollard 1080 55; Bollard 1380 55',
        beyond='Crates 0 560; Crates 10 250 -1; House2 130 705; Tree 200 450; Lamp 330 235; House 330 720; Tree 480 690 -1; Crates 450 400; Bollard 200 60',
        walk=[(90, 45, 1520, 625), (560, 670, 580, 150), (440, 760, 160, 310)], block=[(780, 510, 140, 55), (400, 510, 140, 30), (1160, 510, 140, 30)], start=[(1, 850, 320, 0), (1, 780, 305, 0), (1, 920, 305, 0)], gates=[('Stages', 1580, 360, 50), ('PvP', 120, 360, 50), ('Square', 850, 800, 35)])


def steps():
    return dict(size=(2200, 835), light='#fffbe8', fog='#dff0dc', mist=(1250, 2100, .4), sky='#4f9cc4', far=far_cliffs, focus=(700, 395),
        ground=meadow('#7fab55', ('#9cc46a', '#5f8f45', '#b8d47c', '#6fa04c'), dots=('#fff6dc', '#ffe08a')), second=paving(('#c8bd9c', '#b8ae92', '#d4c8a6'), None, 7, 9, 5, 12, seed=9), patches=[(0, 325, 2200, 133)],
        props={'Pine': p.pine('#3f7a5a'), 'Rocks': p.rocks('#a3a294', '#7fae4c'), 'Grass': p.grass('#8fbc55', '#fff3e0'), 'Heather': p.grass('#7fae4c', '#c98ae0'), 'Banner': p.banner('#e08a3c'), 'Sign': p.sign, 'Arch': p.arch('#b3ac94', '#8ee6ea'), 'Tree': p.tree('#9cc46a', lean=34), 'Pillar': p.pillar('#bdb59c'), 'Petals': (p.patch(('#fff3e0', '#ffd9e0', '#f4b8c8')), FLAT, 1)},
        places='Petals 520 485 1.2; Petals 1100 250; Tree 330 610; Tree 930 655 -1; Tree 1500 625; Pine 130 720; Pine 240 770; Pine 560 770; Pine 1180 750; Pine 1290 775; Pine 1760 760; Pine 1900 730; Rocks 460 685; Rocks 1100 595 -1; Rocks 180 180; Rocks 1660 230; Grass 390 525; Grass 820 545; Grass 1010 230; Grass 610 190; Grass 250 320; Grass 1300 525; Grass 1500 200; Heather 700 630; Heather 440 200; Heather 900 135; Heather 1240 180; Heather 1750 560; Banner 620 485; Banner 1180 485; Banner 1740 485; Sign 360 470; Pillar 820 705; Pillar 1400 705; Arch 2080 470; Arch 110 470',
        beyond='Rocks 10 375 1.2; Rocks 30 250 -1; Rocks 15 110; Pine 20 560; Pine 90 660; Pine 120 470; Tree 150 250; Pine 210 760; Grass 90 160; Pine 270 560; Pine 300 130; Rocks 260 380; Tree 400 640 -1; Pine 430 300; Heather 190 90; Pine 520 500; Pine 580 740',
        walk=[(80, 70, 2040, 485)], block=[], start=[(1, 220, 380, 0), (1, 180, 335, 0), (1, 180, 425, 0), (1, 260, 335, 0)], gates=[('Next', 2080, 430, 50)])


def kiln():
    return dict(size=(1800, 800), light='#ffd9b8', fog='#5c2c30', mist=(1150, 2000, .55), sky='#2a2030', far=far_kilns, focus=(900, 380),
        ground=paving(('#7d6f68', '#6a5f5e', '#87766a', '#5f5656'), '#2c2224', 7, 8, 4, 10, heat='#ff8a3a', seed=7, shine=.1), second=sand('#4a3c3c', 5, False, 60), patches=[(0, 0, 1800, 100), (0, 630, 1800, 165)],
        props={'Kiln': p.kiln, 'Brazier': p.brazier(), 'Pillar': p.pillar(), 'Column': p.pillar('#85766a', False, None), 'Pots': p.pots(), 'Rubble': p.rocks('#6f6462', '#5f7d46'), 'Crates': p.crates, 'Stump': p.grass('#8a7a4a'), 'Light': (p.light_pool('#ff8a2c', .6), FLAT, 1), 'Cracks': (p.cracks(), FLAT, 1), 'Arch': p.arch('#85766a', '#ff8a3a')},
        places='Light 330 640 2; Light 1480 640 2; Light 900 700 2; Light 620 600 1.3; Light 1180 600 1.3; Light 560 245 1.3; Light 1290 210 1.3; Cracks 940 300 .8; Cracks 420 230; Cracks 1400 275 -1; Cracks 1240 545; Kiln 330 670; Kiln 1480 670; Kiln 900 730; Brazier 620 610; Brazier 1180 610; Brazier 560 250; Brazier 1290 215; Pillar 160 470; Pillar 1660 470; Pillar 720 675 -1; Column 1070 690; Column 540 705; Pots 480 625; Pots 1330 580 -1; Pots 210 250; Rubble 1560 350; Rubble 700 150; Rubble 1080 150 -1; Stump 1450 470; Stump 350 425; Stump 830 655; Crates 1620 250; Arch 1700 595; Arch 110 610',
        beyond='Rubble -20 120; Rubble -10 250 -1; Rubble -20 390; Pillar 0 520; Column 60 690; Cracks 170 300; Crates 150 470; Pots 130 170; Column 300 690; Rubble 330 200 1.2; Pillar 360 440; Column 540 690',
        walk=[(90, 70, 1620, 525)], block=[], start=[(1, 240, 320, 0), (1, 200, 275, 0), (1, 200, 365, 0), (1, 280, 275, 0)], gates=[('Next', 1700, 545, 60)])


def hushwood():
    return dict(size=(1900, 800), light='#a8c8e8', fog='#14384a', mist=(1000, 1900, .7), sky='#0c1a2c', far=far_wood, focus=(850, 380),
        ground=meadow('#2f5a58', ('#3f7a6c', '#24484c', '#5a9a80', '#1f4048'), 560, ('#8ee6ea',), 8, 60), second=paving(('#6a8290', '#5a7080', '#7a929c'), None, 7, 9, 6, 14, seed=3, shine=.12), patches=[(0, 305, 1900, 133)],
        props={'Trunk': p.trunk, 'Mushrooms': p.mushrooms(), 'Caps': p.mushrooms('#b58ae8', .6), 'Menhir': p.menhir(), 'Arch': p.arch('#5d6c7c', '#4fc9d8'), 'Fern': p.grass('#4f9a80', '#8ee6ea'), 'Rocks': p.rocks('#5d6c7c', '#3f7a6c'), 'Lamp': p.lamp('#3a4654', '#ffcf6a'), 'Pine': p.pine('#24505c'), 'Pool': (p.pool(), FLAT, 1), 'Light': (p.light_pool('#4fc9d8', .55), FLAT, 1), 'Amber': (p.light_pool('#ffb84a', .5), FLAT, 1), 'Spores': (p.patch(('#4fc9d8', '#8ee6ea', '#2f7a80'), 5, 50), FLAT, 1)},
        places='Arch 1790 450; Light 1790 430; Light 1130 600; Light 240 250; Light 1500 190; Light 500 580 .6; Light 980 610 .6; Light 760 145 .6; Light 1620 425 .6; Light 690 595 .7; Light 1270 645 .7; Light 1700 230 .7; Amber 782 450 1.2; Amber 1302 450 1.2; Amber 262 450 1.2; Pool 560 205 1.3; Pool 1330 525 1.1; Spores 820 495; Spores 1150 200; Trunk 330 630; Trunk 880 685; Trunk 1430 645; Trunk 1780 580; Trunk 90 530; Pine 560 705; Pine 640 745; Pine 1120 730; Pine 1220 705; Pine 1640 730; Mushrooms 1130 600; Mushrooms 240 250; Mushrooms 1500 190; Caps 500 580; Caps 980 610; Caps 760 145; Caps 1620 425; Menhir 690 595; Menhir 1270 645; Menhir 1700 230; Fern 430 525; Fern 620 525; Fern 1010 525; Fern 350 150; Fern 1240 135; Fern 900 175; Rocks 160 380; Rocks 1560 530; Lamp 770 450; Lamp 1290 450; Lamp 250 450',
        beyond='Rocks 0 365 1.2; Rocks 10 130 -1; Caps 20 250; Pine 30 540; Trunk 150 660; Pine 130 240; Menhir 150 470; Fern 110 110; Pine 280 520; Mushrooms 290 260; Pine 260 100; Pine 350 740; Pine 430 400; Trunk 540 620 -1',
        walk=[(90, 70, 1720, 450)], block=[(480, 160, 160, 85)], start=[(1, 220, 355, 0), (1, 180, 305, 0), (1, 180, 410, 0), (1, 260, 305, 0)], gates=[('Next', 1790, 410, 50)])


VIOLET = '#b274ea'


def upper_vault():
    return dict(size=(1900, 800), light='#dfe2f4', fog='#1a2030', mist=(1150, 2000, .55), sky='#0c101a', far=far_vault(), focus=(900, 380),
        ground=paving(('#717c8a', '#626d7b', '#7e8997', '#586372'), '#20262f', 6, 8, 4, 6, seed=15, shine=.12), second=planks('#6e5644'), small=220, patches=[(0, 610, 1900, 190), (0, 0, 1900, 85)],
        props={'Shelf': p.shelf, 'Barrels': p.barrels, 'Crates': p.crates, 'Pots': p.pots('#7a6a9c'), 'Column': p.pillar('#7d8896', False, None), 'Pillar': p.pillar('#7d8896', True, None), 'Brazier': p.brazier(), 'Arch': p.arch('#6d7a8a', VIOLET), 'Emblem': (p.emblem('#4c5664'), FLAT, 1), 'Light': (p.light_pool('#ff9a3c', .55), FLAT, 1), 'Violet': (p.light_pool(VIOLET, .55), FLAT, 1)},
        places='Emblem 960 290; Light 360 560 1.4; Light 960 560 1.4; Light 1500 560 1.4; Light 640 150; Light 1300 150; Violet 1790 430 1.4; Shelf 210 690; Shelf 470 690; Shelf 1090 690; Shelf 1640 690 -1; Barrels 330 665; Barrels 1210 670 -1; Barrels 1760 640; Crates 620 670; Crates 820 680 -1; Crates 1380 670; Column 540 640; Column 900 640; Column 1290 640; Column 1570 640; Brazier 360 570; Brazier 960 570; Brazier 1500 570; Brazier 640 155; Brazier 1300 155; '
        'Barrels 690 225; Crates 770 220 -1; Crates 1180 515; Pots 1260 510; Pots 480 560; Pots 1120 560 -1; Pots 240 130; Pillar 430 190; Pillar 1540 180 -1; Barrels 1000 110; Crates 1690 130; Arch 1790 470; Arch 110 470',
        beyond='Crates 0 130; Barrels 10 260; Shelf 0 560; Column 70 640; Crates 150 420 -1; Barrels 210 560; Shelf 260 690; Pots 140 230; Column 330 500; Crates 380 250; Shelf 480 690',
        walk=[(90, 70, 1720, 500)], block=[(640, 190, 190, 45), (1130, 480, 180, 45)], start=[(1, 240, 360, 0), (1, 200, 310, 0), (1, 200, 410, 0), (1, 280, 310, 0)], gates=[('Next', 1790, 420, 55)])


def deep_vault():
    return dict(size=(1900, 800), light='#c4bcec', fog='#1c1840', mist=(1050, 1900, .65), sky='#0c101a', far=far_vault(True), focus=(900, 380),
        ground=paving(('#5c6478', '#4e566a', '#687086', '#464e62'), '#1a1c2a', 6, 8, 5, 12, moss='#4a6a70', seed=16, shine=.1), second=meadow('#34364c', ('#4a4c68', '#2a2c40', '#6a5a90', '#3c4a5c'), 420, ('#b58ae8',), 17, 40), patches=[(0, 590, 1900, 210), (0, 0, 1900, 95)],
        props={'Roots': p.roots(), 'Caps': p.mushrooms('#b58ae8', .7), 'Mushrooms': p.mushrooms('#7a8af0'), 'Column': p.pillar('#6d7688', False, '#5a4a80'), 'Pillar': p.pillar('#6d7688', True, '#5a4a80'), 'Rubble': p.rocks('#5c6478', '#5a4a80'), 'Crates': p.crates, 'Fern': p.grass('#6a5a90', '#d8b8ff'), 'Arch': p.arch('#5d6c7c', VIOLET), 'Pool': (p.pool('#4a5ac0', '#c8d0ff'), FLAT, 1), 'Light': (p.light_pool(VIOLET, .5), FLAT, 1), 'Cracks': (p.cracks('#9a6af0'), FLAT, 1)},
        places='Light 420 560 1.3; Light 1030 575 1.5; Light 1600 560; Light 300 190; Light 1300 170 1.2; Light 1790 430 1.5; Cracks 760 280; Cracks 1420 420 -1; Cracks 520 440 .8; Pool 1060 330 1.4; Roots 420 600 1.5; Roots 1030 620 -1.7; Roots 1600 600 1.4; Roots 720 680 1.8; Roots 1330 690 -1.9; Roots 180 640 -1.5; Column 560 650; Column 1190 650; Pillar 880 640; Pillar 1480 640 -1; Pillar 620 150; Rubble 840 130; Rubble 1540 250 -1; Rubble 230 470; Rubble 1130 560; Mushrooms 300 190; Mushrooms 1300 170; Caps 480 580; Caps 960 565; Caps 1680 560; Caps 1000 130; Crates 1720 650; Crates 290 650 -1; Fern 360 420; Fern 680 545; Fern 1250 540; Fern 480 150; Fern 1430 140; Fern 900 480; Arch 1790 470; Arch 110 470',
        beyond='Rubble 0 130; Roots 10 300 1.4; Column 60 640; Caps 120 200; Roots 170 580 -1.6; Pillar 190 430; Fern 130 90; Mushrooms 280 330; Rubble 300 160; Roots 360 660 1.8; Pillar 440 500; Caps 460 250',
        walk=[(90, 70, 1720, 480)], block=[(970, 285, 180, 90)], start=[(1, 240, 360, 0), (1, 200, 310, 0), (1, 200, 410, 0), (1, 280, 310, 0)], gates=[('Next', 1790, 420, 55)])


def tidering():
    return dict(size=(1500, 800), light='#ffeedd', fog='#f0b890', mist=(1250, 2100, .3), sky='#2d5a86', far=far_stands, focus=(750, 380),
        ground=sand('#d9bd8c'), second=paving(('#b59c80', '#a58d76', '#c4ab8c'), '#6e5a4a', 8, 9, 3, 5, seed=11), patches=[(0, 640, 1500, 160), (0, 0, 1500, 100), (0, 100, 130, 540), (1370, 100, 130, 540)],
        props={'Red': p.banner('#e2574a'), 'Blue': p.banner('#4c8fe8'), 'Brazier': p.brazier('#6e5431'), 'Rack': p.rack, 'Stakes': p.stakes, 'Column': p.pillar('#c4ab8c', False, None), 'Shell': p.shell(), 'Gate': p.arch('#c4ab8c'), 'Emblem': (p.emblem('#b88448', '#f0dcb0'), FLAT, 1), 'Light': (p.light_pool(a=.4), FLAT, 1), 'Crates': p.crates},
        places='Emblem 750 380 2.2; Light 660 670; Light 840 670; Gate 130 685; Gate 1370 685; Blue 290 685; Blue 420 685; Blue 550 685; Red 950 685; Red 1080 685; Red 1210 685; Brazier 660 675; Brazier 840 675; Rack 750 690; Stakes 430 485; Stakes 1070 485; Stakes 430 250; Stakes 1070 250; Column 60 455; Column 1440 455; Column 60 200; Column 1440 200; Shell 640 175; Shell 900 580; Crates 180 135; Crates 1320 135 -1',
        walk=[(140, 105, 1220, 525)], block=[(370, 475, 120, 25), (1010, 475, 120, 25), (370, 240, 120, 25), (1010, 240, 120, 25)], start=[(1, 260, 410, 0), (1, 260, 335, 0), (1, 220, 370, 0), (2, 1240, 410, 1), (2, 1240, 335, 1), (2, 1280, 370, 1)], gates=[])


def sandbank():
    return dict(size=(1500, 720), light='#fff4e0', fog='#f4dfae', mist=(1250, 2100, .35), sky='#5fa3b4', far=far_sea, focus=(750, 360),
        ground=sand('#d4b888', pebbles=50), second=sand('#b49c74', 3), patches=[(0, 560, 1500, 50)], water=(0, 610, 1500, 110),
        props={'Rocks': p.rocks('#a3a294'), 'Grass': p.grass('#a8b060'), 'Shell': p.shell(), 'Stakes': p.stakes, 'Crates': p.crates, 'Arch': p.arch('#b3ac94', '#8ee6ea'), 'Pool': (p.pool(), FLAT, 1)},
        places='Pool 420 190; Pool 980 470 1.2; Rocks 330 590; Rocks 900 600 -1; Rocks 1180 130; Rocks 60 330; Grass 210 530; Grass 640 140; Grass 760 545; Grass 1120 560; Grass 1340 210; Shell 500 500; Shell 830 250 -1; Shell 1150 300; Stakes 560 600; Stakes 1260 595; Crates 690 590; Arch 1380 450; Arch 130 450',
        beyond='Rocks 0 140; Rocks 20 260 -1; Rocks 10 400 1.2; Stakes 20 520; Grass 130 330; Pool 260 220; Shell 200 470; Rocks 330 560 -1; Grass 400 400; Crates 480 520',
        walk=[(100, 90, 1330, 470)], block=[], start=[(1, 260, 410, 0), (1, 260, 335, 0), (1, 220, 370, 0)], gates=[('Next', 1380, 410, 50)])


ALL = dict(Sandbank=sandbank, Quay=quay, Steps=steps, Kiln=kiln, Hushwood=hushwood, Tidering=tidering, UpperVault=upper_vault, DeepVault=deep_vault)


def make(name):
    d, low = ALL[name](), name.lower()
    w, h = d['size']
    near, far, thick = d['mist']
    root = xml.Element('stage', name=name, width=str(w), depth=str(h), sky=d['sky'], light=d['light'], fog=d['fog'], fogNear=str(near), fogFar=str(far), fogMost=str(thick))
    def picture(tag, draw, x, y, across=True, **more):
        im = raster(around(draw, x, y, across), x, y)
        if im.getextrema()[3][0] == 255: im = im.convert('RGB')
        im.save('../Scene/stages/%s-%s.png' % (low, tag), optimize=True)
        return xml.SubElement(root, tag if tag != 'second' else 'patch', picture='%s-%s.png' % (low, tag), **more)
    picture('ground', d['ground'], TILE, TILE, tile='400')
    if 'water' in d:
        picture('water', water, TILE, TILE, tile='400', area=words(*d['water'])).tag = 'patch'
    for i, area in enumerate(d['patches']):
        tile = str(d.get('small', 400))
        if not i: picture('second', d['second'], TILE, TILE, tile=tile, area=words(*area))
        else: xml.SubElement(root, 'patch', picture=low + '-second.png', tile=tile, area=words(*area))
    picture('far', d['far'], WIDE, HIGH, False, z=str(h), width='840', height='315')
    xml.SubElement(root, 'focus', x=str(d['focus'][0]), z=str(d['focus'][1]))
    for area in d['walk']: xml.SubElement(root, 'walk', area=words(*area))
    for area in d['block']: xml.SubElement(root, 'block', area=words(*area))
    for team, x, z, left in d['start']: xml.SubElement(root, 'start', team=str(team), x=str(x), z=str(z), left=str(left))
    for to, x, z, r in d['gates']: xml.SubElement(root, 'gate', to=to, x=str(x), z=str(z), radius=str(r))
    forms = {n: v if isinstance(v, tuple) else (v, SIZE.get(n, .46)) for n, v in d['props'].items()}
    pieces = cut({n: v[0] for n, v in forms.items()}, 720, 4)
    sheet, rects = atlas(pieces, 1024)
    sheet.save('../Scene/stages/%s.png' % low, optimize=True)
    for n, (_, scale, *flat) in forms.items(): xml.SubElement(root, 'prop', name=n, picture=words(*rects[n]), pivot=words(*pieces[n][1]), scale=words(scale), flat='1' if flat else '0')
    def rows(text): return [(n, int(x), z, float(size[0]) if size else 1) for n, x, z, *size in map(str.split, text.split(';'))]
    places = rows(d['places'])
    for n, x, z, k in rows(d['beyond']) if 'beyond' in d else (): places += [(n, -x, z, k), (n, w + x, z, -k)]  # past both ends, where nobody walks
    for n, x, z, k in places: xml.SubElement(root, 'place', prop=n, x=str(x), z=z, left='1' if k < 0 else '0', size=words(abs(k)))
    save_xml(root, '../Scene/stages/%s.xml' % low)
    print('%-10s %d props in %d x %d' % (name, len(pieces), *sheet.size))


if __name__ == '__main__':
    with ProcessPoolExecutor() as pool: list(pool.map(make, sys.argv[1:] or ALL))
