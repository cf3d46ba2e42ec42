"""Things as figures: dropped items, what can be broken, what flies, and the tombstone."""
import os
import props
from concurrent.futures import ProcessPoolExecutor
from effects import arrow, bolt
from icons import ITEMS
from kit import shade
from puppet import save
from wardrobe import ink, seam, shine

PLACES = {'Body': ('Root', (0, 0), 10)}


def icon(draw):
    """The picture of an item as it stands on the ground, twice as large for the scene."""
    def paint(s):
        with s.group(transform='scale(2) translate(-20 -38)'): draw(s)
    return paint


def shell(s):
    s.dot(0, 0, 26, s.r(('#ffe7a0', 0, .9), ('#ff9a3c', .5, .5), ('#ff9a3c', 1, 0.0)))
    ink(s, ('M14,0 a14,14 0 1 1 -.01,-1z', '#4c5f6c')); shine(s, 'M-8,-4 Q-4,-10 3,-10', 3, .7)


def stone(s):
    c = '#8d9a98'
    ink(s, ('M-46,0 Q-44,-12 -34,-12 H34 Q44,-12 46,0Z', shade(c, .2)), ('M-32,-10 V-66 Q-32,-98 0,-98 Q32,-98 32,-66 V-10Z', c))
    seam(s, 'M0,-80 V-46 M-11,-69 H11 M-20,-32 H20 M-14,-24 H14', 3.4, .5); shine(s, 'M-24,-64 Q-24,-86 -6,-90', 4, .5)
    ink(s, ('M-46,2 q6,-20 14,-2 q6,-14 12,0Z M22,2 q6,-16 12,0 q6,-22 14,0Z', '#5f9a4a'))


def flying(draw): return lambda s: draw(s, 0)


ALL = [('item-' + name.replace('_', '-'), icon(draw), dict(shadow=10, motions='drop', scale=.32)) for name, draw in ITEMS.items()] + [
    ('crates', props.crates, dict(shadow=24, motions='box', cell=300)), ('pots', props.pots(), dict(shadow=18, motions='box')),
    ('arrow', flying(arrow), {}), ('bolt', flying(bolt), dict(scale=.46)), ('shell', shell, {}),
    ('tombstone', stone, dict(shadow=18, folder='../Animation/NewTombStone'))]


def make(i):
    name, draw, more = ALL[i]
    save(name, PLACES, {'Body': draw}, **more)


if __name__ == '__main__':
    os.makedirs('../Animation/NewTombStone', exist_ok=True)
    with ProcessPoolExecutor() as pool: list(pool.map(make, range(len(ALL))))
