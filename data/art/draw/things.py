"""Things as figures: dropped items, what can be broken, what flies, and the tombstone."""
import os
import props
from concurrent.futures import ProcessPoolExecutor
from effects import arrow, bolt, glow, star
from icons import ITEMS, SKILLS
from icons import draw as draw_icon
from kit import light, shade
from puppet import save
from wardrobe import ink, seam, shine

PLACES = {'Body': ('Root', (0, 0), 10)}


def icon(draw):
    """The picture of an item as it stands on the ground, twice as large for the scene."""
    def paint(s):
        with s.group(transform='scale(2) translate(-20 -38)'): draw(s)
    return paint


def jelly(s):
    ink(s, ('M4,31 q3,-4 4,-11 q2,-12 12,-12 t12,12 q1,7 4,11 q-3,5 -9,3 q-7,4 -14,0 q-6,2 -9,-3z', '#9a74c8'), pen=1.8)
    shine(s, 'M13,20 q1,-6 6,-7', 2.4, .9)


def grit(s):
    ink(s, ('M4,34 q8,-5 12,-16 q4,-5 8,0 q4,11 12,16z', '#e98a9c'), pen=1.8)
    shine(s, 'M14,26 q2,-5 5,-8', 2.4, .9)


def ember(s):
    ink(s, ('M20,2 q10,9 8,19 h-16 q-2,-5 3,-9 q1,3 3,3 q0,-7 2,-13z', '#ff9a3c'),
        ('M4,28 l5,-9 l11,-3 l11,4 l5,9 l-7,7 l-16,1 l-6,-3z', '#4a3a3d'), pen=1.8)
    seam(s, 'M10,28 l7,-5 l5,5 l8,-4 M22,28 l-2,6', 2, 1, '#ffb245')


def horn(s): draw_icon(s, SKILLS['cry'][1], weight=1.8)


def crystal(c):
    def paint(s): ink(s, ('M20,8 l11,10 l-2.5,18 l-8.5,7 l-8.5,-7 l-2.5,-18z', c), pen=1.8); seam(s, 'M10,18 l10,5 l10,-5 M20,23 v19', 1.6, .7); shine(s, 'M14,27 v6', 2, .8)
    return paint


def shell(s):
    s.dot(0, 0, 26, s.r(('#ffe7a0', 0, .9), ('#ff9a3c', .5, .5), ('#ff9a3c', 1, 0.0)))
    ink(s, ('M14,0 a14,14 0 1 1 -.01,-1z', '#4c5f6c')); shine(s, 'M-8,-4 Q-4,-10 3,-10', 3, .7)


def stone(s):
    c = '#8d9a98'
    ink(s, ('M-46,0 Q-44,-12 -34,-12 H34 Q44,-12 46,0Z', shade(c, .2)), ('M-32,-10 V-66 Q-32,-98 0,-98 Q32,-98 32,-66 V-10Z', c))
    seam(s, 'M0,-80 V-46 M-11,-69 H11 M-20,-32 H20 M-14,-24 H14', 3.4, .5); shine(s, 'M-24,-64 Q-24,-86 -6,-90', 4, .5)
    ink(s, ('M-46,2 q6,-20 14,-2 q6,-14 12,0Z M22,2 q6,-16 12,0 q6,-22 14,0Z', '#5f9a4a'))


def comet(c):
    def paint(s):
        glow(s, 12, 0, 40, c, .8)
        s.path('M14,-17 Q-20,-20 -58,-8 L-30,-4 L-66,3 L-28,7 L-48,15 Q-14,20 14,17Z', s.across((shade(c, .2), 0, 0.0), (c, .5, .8), (light(c, .5), 1, 1.0)))
        s.dot(14, 0, 18, s.r('#ffffff', light(c, .5), c, at=(.6, .4, .65))); star(s, 16, 0, 20, '#ffffff', .9)
    return paint


def logs(s):
    for x, y in ((-44, -14), (-16, -22), (16, -22), (44, -14)): ink(s, ('M%d,%d q2,-14 15,-14 q14,0 15,14z' % (x - 15, y), '#77807e'))
    ink(s, ('M-44,-4 L30,-34 L38,-22 L-36,8Z', '#7a4f2c')); ink(s, ('M44,-4 L-30,-34 L-38,-22 L36,8Z', '#96633a'))
    for x, y in ((-56, 4), (-30, 16), (2, 20), (33, 16), (57, 4)): ink(s, ('M%d,%d q1,-16 16,-16 q15,0 16,16z' % (x - 16, y), '#8d9a98'))


def lantern(s):
    glow(s, 0, -44, 52, '#ffba45', .6)
    ink(s, ('M-24,0 V-10 H24 V0Z M-26,-66 L0,-88 L26,-66Z', '#4c5f6c'), ('M-17,-10 L-20,-66 H20 L17,-10Z', '#ffd880')); seam(s, 'M0,-10 V-66 M-7,-94 a7,7 0 1 1 14,0 a7,7 0 1 1 -14,0', 3, .9)


def gull(s):
    ink(s, ('M-3,0 V-16 H2 V0 H10 V3 H-3Z M30,-52 L46,-47 L30,-43Z', '#f0a03a')); ink(s, ('M-40,-36 L-10,-36 Q4,-38 8,-52 Q14,-64 26,-60 Q34,-54 28,-38 Q24,-14 -2,-14 Q-24,-16 -40,-36Z', '#f8f4ea'))
    ink(s, ('M-44,-30 Q-16,-46 8,-36 Q4,-20 -14,-22Z', '#9fb0b3'), pen=1.8); s.dot(23, -52, 2.4, '#1a1410')


def butterfly(s): ink(s, ('M0,0 Q-26,-30 -24,-6 Q-22,0 -12,2 Q-22,18 0,4 Q22,18 12,2 Q22,0 24,-6 Q26,-30 0,0Z', '#fff0b8'), pen=1.6)


def flying(draw): return lambda s: draw(s, 0)


CRYSTALS = '#7cc46c', '#5c9ce0', '#a57ae0', '#f09a3c'
OTHERS = {'jelly': jelly, 'grit': grit, 'ember': ember, 'horn': horn, **{'crystal%d' % i: crystal(c) for i, c in enumerate(CRYSTALS, 1)}}
ALL = [('item-' + name.replace('_', '-'), icon(draw), dict(shadow=10, motions='drop', scale=.32)) for name, draw in (ITEMS | OTHERS).items()] + [
    ('crates', props.crates, dict(shadow=24, motions='box', cell=300)), ('pots', props.pots(), dict(shadow=18, motions='box')),
    ('dummy', props.dummy, dict(shadow=16, motions='box', cell=400)),
    ('arrow', flying(arrow), {}), ('bolt', flying(bolt), dict(scale=.46)), ('shell', shell, {}),
    ('fireball', comet('#ff7a24'), dict(scale=.5)), ('frost', comet('#5cc8f0'), dict(scale=.46)), ('wisp', comet('#58e0b0'), dict(scale=.34)),
    ('campfire', logs, dict(shadow=24, motions='box')), ('lantern', lantern, dict(shadow=10, motions='box')),
    ('gull', gull, dict(shadow=8, motions='bird')), ('butterfly', butterfly, dict(shadow=2, motions='butterfly', scale=.3)),
    ('tombstone', stone, dict(shadow=18, folder='../Animation/NewTombStone'))]


def make(i):
    name, draw, more = ALL[i]
    save(name, PLACES, {'Body': draw}, **more)


if __name__ == '__main__':
    os.makedirs('../Animation/NewTombStone', exist_ok=True)
    with ProcessPoolExecutor() as pool: list(pool.map(make, range(len(ALL))))
