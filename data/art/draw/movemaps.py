"""Where one can walk: the move maps of the stages, made of the areas in their scene files.

A map counts cells of 6.4 x 9.05 units; each is four with a walk level (0: no way) and what the floor is made of, by which
Display/WalkInfo.xml chooses the sound of steps. The last row comes first."""
import struct
import xml.etree.ElementTree as xml
from math import ceil
from pathlib import Path

WIDE, DEEP = 3.2, 4.525

STONE, GRASS, SAND, WOOD, WATER = range(5)
FLOORS = {'quay-second': WOOD, 'steps-ground': GRASS, 'kiln-second': SAND, 'hushwood-ground': GRASS, 'tidering-ground': SAND,
    'uppervault-second': WOOD, 'deepvault-second': GRASS,
    'sandbank-ground': SAND, 'sandbank-second': SAND, 'quay-water': WATER, 'sandbank-water': WATER}


def inside(areas, x, z): return [i for i, (left, front, w, d) in enumerate(areas, 1) if left <= x < left + w and front <= z < front + d]


def cells(scene, wide, high):
    walk, block, patch = ([[float(v) for v in e.get('area').split()] for e in scene.findall(kind)] for kind in ('walk', 'block', 'patch'))
    floors = [FLOORS.get(e.get('picture')[:-4], STONE) for kind in ('ground', 'patch') for e in scene.findall(kind)]
    for row in reversed(range(2 * high)):
        for column in range(2 * wide):
            at = (column + .5) * WIDE, (row + .5) * DEEP
            yield bool(inside(walk, *at) and not inside(block, *at)), floors[max(inside(patch, *at), default=0)]


if __name__ == '__main__':
    for file in sorted(Path('../Scene/stages').glob('*.xml')):
        scene = xml.parse(file).getroot()
        wide, high = ceil(float(scene.get('width')) / WIDE / 2), ceil(float(scene.get('depth')) / DEEP / 2)
        rows = b''.join(struct.pack('<ii', *cell) for cell in cells(scene, wide, high))
        Path('../Database/Stages/%s.map' % scene.get('name')).write_bytes(struct.pack('<ii', wide, high) + rows)
        print('%-10s %d x %d cells' % (scene.get('name'), 2 * wide, 2 * high))
