"""Cut-out puppets: pieces are drawn around their joint, packed into one picture, listed in one XML file. Needs Pillow."""
import os
import random
import subprocess
import sys
import tempfile
import xml.etree.ElementTree as xml
from pathlib import Path
from PIL import Image
from kit import Svg, num

SCALE = .4  # world units a pixel of the pictures: they are twice as large as on the screen

# part, parent, place of its joint seen from the parent's joint, depth (small = behind)
HUMAN = {n: (p, at, d) for n, p, at, d in (
    ('Hips', 'Root', (0, -80), 30), ('Torso', 'Hips', (0, -5), 34),
    ('Head', 'Torso', (3, -53), 40), ('Eyes', 'Head', (15, -31), 41), ('Hat', 'Head', (0, 0), 42), ('Hair', 'Head', (-10, -30), 5),
    ('Back', 'Torso', (-6, -45), 3),
    ('ArmNear', 'Torso', (-17, -42), 50), ('ForeNear', 'ArmNear', (0, 25), 54), ('Weapon', 'ForeNear', (0, 25), 52),
    ('ArmFar', 'Torso', (18, -42), 10), ('ForeFar', 'ArmFar', (0, 25), 12), ('Support', 'ForeFar', (0, 18), 14),
    ('LegNear', 'Hips', (-10, 3), 24), ('ShinNear', 'LegNear', (0, 34), 26),
    ('LegFar', 'Hips', (10, 3), 20), ('ShinFar', 'LegFar', (0, 34), 22))}
# Depth in the back view, where what hangs on the back lies on top and what the hands hold is hidden.
BEHIND = dict(Back=38, Pack=39, Hair=41, ForeNear=18, Weapon=17, Support=8)
# These fill the screen in the lobby, so their pictures have twice the pixels.
DETAIL = dict.fromkeys('Warden Breaker Strider Sage Slime Lancer Tinker Costumes'.split(), 2)
DIM = dict.fromkeys(('ArmFar', 'ForeFar', 'LegFar', 'ShinFar', 'WingFar', 'LegC', 'ShinC', 'LegD', 'ShinD'), .8)  # the far side stands in shade


def raster(draw, wide, high, zoom=1):
    """The picture of what draw(svg) paints."""
    s = Svg(wide, high)
    draw(s)
    with tempfile.TemporaryDirectory() as room:
        s.save(room + '/a.svg')
        subprocess.run(['rsvg-convert', '--unlimited', '-z', str(zoom), room + '/a.svg', '-o', room + '/a.png'], check=True)
        return Image.open(room + '/a.png').convert('RGBA')


def cut(drawings, cell, row=6, detail=1):
    """{name: (picture, joint in it)} of functions that draw around 0,0."""
    def all(s):
        for i, draw in enumerate(drawings.values()):
            with s.group(transform='translate(%d %d)' % ((i % row + .5) * cell, (i // row + .5) * cell)): draw(s)
    sheet = raster(all, row * cell, -(-len(drawings) // row) * cell, detail)
    cell *= detail
    pieces = {}
    for i, name in enumerate(drawings):
        x, y = i % row * cell, i // row * cell
        one = sheet.crop((x, y, x + cell, y + cell))
        box = one.getchannel('A').point(lambda a: 255 * (a > 6)).getbbox()
        assert box, name + ' draws nothing'
        if min(box[:2]) == 0 or max(box[2:]) == cell: print('  %s reaches the edge of its cell' % name)
        pieces[name] = one.crop(box), (cell // 2 - box[0], cell // 2 - box[1])
    return pieces


def pack(sizes, wide, high, tries=4):
    """Places for pictures: tallest first, then ever more shaken orders until they fit, or None."""
    for n in range(tries):
        dice = random.Random(n)
        if spots := skyline(sizes, wide, high, lambda w, h: -h * dice.uniform(1, 1 + n / 40)): return spots


def skyline(sizes, wide, high, order):
    line, spots = [0] * wide, {}
    for name, (w, h) in sorted(sizes.items(), key=lambda e: order(*e[1])):
        w, h = w + 2, h + 2
        if w > wide: return None
        top, x = min((max(line[x:x + w]), x) for x in range(0, wide - w + 1, 3))
        if top + h > high: return None
        line[x:x + w] = [top + h] * w
        spots[name] = x + 1, top + 1
    return spots


def atlas(pieces, most=512, detail=1):
    """One picture with all pieces and the rectangle of each, so far apart that not even the smaller levels that the least texture
    sharpness draws mix two of them."""
    gap = 6 * detail - 2 if len(pieces) > 1 else 0
    sizes = {n: (p.width + gap, p.height + gap) for n, (p, _) in pieces.items()}
    steps = [(w, h) for h in range(64, most + 1, 32) for w in (128, 256, 384, 512, 768, 1024) if w <= most]
    for wide, high in sorted(steps, key=lambda s: (s[0] * s[1], abs(s[0] - s[1]))):
        if wide * high >= sum(w * h for w, h in sizes.values()) and (spots := pack(sizes, wide, high, 150 if wide == high == most else 4)): break
    else: raise SystemExit('does not fit: %s' % {n: s for n, s in sizes.items()})
    sheet = Image.new('RGBA', (wide, high))
    for n, (p, _) in pieces.items(): sheet.paste(p, spots[n])
    return sheet, {n: spots[n] + p.size for n, (p, _) in pieces.items()}


def words(*values): return ' '.join(num(round(float(v), 2)) for v in values)


def save_xml(root, file):
    xml.indent(root)
    maker = '<!-- Made by data/art/pack.py scene: change data/art/draw/%s. -->\n' % Path(sys.argv[0]).name
    Path(file).write_text(maker + xml.tostring(root, encoding='unicode') + '\n', encoding='utf-8')


def save(name, parts, own, meshes=(), *, height=0, shadow=0, motions='', wear='', scale=SCALE, points=None, cell=360, folder='../Scene/figures'):
    """own: {part: drawing}; meshes: [(name, slot, {part: drawing or (drawing, parent, place, depth)})]."""
    drawings, told = {}, {}
    def keep(draw):  # the same drawing is stored once
        return told.setdefault(id(draw), (len(told), draw))[0]
    def row(parent, part, draw):
        where = parts.get(part)
        if isinstance(draw, tuple): draw, where = draw[0], draw[1:]
        e = xml.SubElement(parent, 'part', name=part, parent=where[0], place=words(*where[1]), depth=str(where[2]))
        if draw: e.set('picture', str(keep(draw)))
        if getattr(draw, 'behind', None): e.set('behind', str(keep(draw.behind)))
        if getattr(draw, 'turn', None): e.set('turn', words(draw.turn))
        if part in BEHIND and (parts is HUMAN or part in ('Back', 'Hair')): e.set('behindDepth', str(BEHIND[part]))
        if part in DIM: e.set('dim', str(DIM[part]))
    root = xml.Element('figure' if own else 'costumes', name=name, picture=name.lower() + '.png')
    if own:
        for k, v in dict(scale=scale, height=height, shadow=shadow).items(): root.set(k, words(v))
        root.set('motions', motions)
        if wear: root.set('wear', wear)
        for part in parts: row(root, part, own.get(part))
        for p, (part, at) in (points or {}).items(): xml.SubElement(root, 'point', name=p, part=part, place=words(*at))
    for mesh, slot, looks in meshes:
        e = xml.SubElement(root, 'mesh', name=mesh, slot=slot)
        for part, draw in looks.items(): row(e, part, draw)
    drawings = {str(i): d for i, d in told.values()}
    detail = DETAIL.get(name, 1)
    if detail > 1: root.set('detail', str(detail))
    pieces = cut(drawings, cell, detail=detail)
    sheet, rects = atlas(pieces, 512 if detail == 1 else 1280, detail)
    for e in root.iter('part'):
        for picture, pivot in (('picture', 'pivot'), ('behind', 'behindPivot')):
            if (i := e.get(picture)) is not None:
                e.set(picture, words(*rects[i]))
                e.set(pivot, words(*(v / detail for v in pieces[i][1])))
    sheet.save('%s/%s.png' % (folder, name.lower()), optimize=True)
    save_xml(root, '%s/%s.xml' % (folder, name.lower()))
    print('%-10s %2d pieces in %d x %d, %d kB' % (name, len(pieces), *sheet.size, os.path.getsize('%s/%s.png' % (folder, name.lower())) // 1024))
