#!/usr/bin/env python3
"""Makes the pictures of the interface again: ./pack.py

draw/*.py write the SVG files, rsvg-convert (Debian's librsvg2-bin) turns each into a picture. The cells of parts/ with all
icons and portraits become the imageset Mirvo, backdrops/ one imageset for each file. An SVG that you add by hand is taken in like
the rest. ./pack.py scene makes the figures, stages and effects again, which needs Debian's python3-pil; ./pack.py sounds all music
and sounds, which needs sox and vorbis-tools. ./pack.py sheet hud makes the imageset Hud from the cells of sheets/hud.svg, which
draw/hud.py writes; so for every feature with pictures of its own.
"""
import os
import struct
import subprocess
import sys
import xml.etree.ElementTree as xml
import zlib
from concurrent.futures import ThreadPoolExecutor
from pathlib import Path

HERE = Path(__file__).resolve().parent
OUT = HERE.parent / 'ui2' / 'Images'
PREFIX = {'parts': '', 'icons': '', 'portraits': 'portrait-'}


def render(svg):
    subprocess.run(['rsvg-convert', svg, '-o', svg.with_suffix('.png')], check=True)


def read_png(file):
    """The RGBA rows of a picture as rsvg-convert writes it: with alpha, or without when nothing shines through."""
    data, at, packed = file.read_bytes(), 8, b''
    while at < len(data):
        size, kind = struct.unpack('>I4s', data[at:at + 8])
        body = data[at + 8:at + 8 + size]
        if kind == b'IHDR': wide, high, *form = struct.unpack('>IIBBBBB', body)
        if kind == b'IDAT': packed += body
        at += 12 + size
    n = {2: 3, 6: 4}[form[1]]
    raw, step, rows, above = zlib.decompress(packed), n * wide + 1, [], bytearray(n * wide)
    for y in range(high):
        how, row = raw[y * step], bytearray(raw[y * step + 1:(y + 1) * step])
        for i in range(len(row) if how else 0):
            left, up, corner = (row[i - n], above[i], above[i - n]) if i >= n else (0, above[i], 0)
            guess = left + up - corner
            nearest = min((abs(guess - left), 0, left), (abs(guess - up), 1, up), (abs(guess - corner), 2, corner))[2]
            row[i] = row[i] + (0, left, up, (left + up) // 2, nearest)[how] & 255
        rows.append(row if n == 4 else bytearray(b'\xff').join([row[i:i + 3] for i in range(0, len(row), 3)] + [b'']))
        above = row
    return rows


def write_png(file, rows):
    chunk = lambda kind, body: struct.pack('>I', len(body)) + kind + body + struct.pack('>I', zlib.crc32(kind + body))
    head = struct.pack('>IIBBBBB', len(rows[0]) // 4, len(rows), 8, 6, 0, 0, 0)
    file.write_bytes(b'\x89PNG\r\n\x1a\n' + chunk(b'IHDR', head) + chunk(b'IDAT', zlib.compress(b''.join(b'\0' + r for r in rows), 9)) + chunk(b'IEND', b''))


def cells(svg):
    """(name, insets, rows) of each picture in a file: its marked cells, or the whole of it."""
    rows = read_png(svg.with_suffix('.png'))
    marked = [e for e in xml.parse(svg).iter() if e.get('data-cell')]
    for e in marked:
        x, y, w, h = map(int, e.get('data-cell').split())
        yield e.get('id'), e.get('data-cut', '0 0 0 0'), [r[4 * x:4 * (x + w)] for r in rows[y:y + h]]
    if not marked: yield PREFIX[svg.parent.name] + svg.stem, '0 0 0 0', rows


def place(pictures, wide, high):
    """Shelves, tallest first, one pixel of border around each picture; None when they do not fit."""
    spots, x, y, shelf = [], 0, 0, 0
    for name, cut, rows in pictures:
        w, h = len(rows[0]) // 4 + 2, len(rows) + 2
        if x + w > wide: x, y, shelf = 0, y + shelf, 0
        shelf = max(shelf, h)
        if y + h > high: return None
        spots.append((x + 1, y + 1))
        x += w
    return spots


def pack(files, imageset='Mirvo'):
    pictures = sorted((c for f in files for c in cells(f)), key=lambda c: (-len(c[2]), -len(c[2][0]), c[0]))
    wide, high, spots = next((w, h, s) for w, h in ((512, 512), (1024, 512), (1024, 1024)) if (s := place(pictures, w, h)))
    sheet, index = [bytearray(4 * wide) for _ in range(high)], []
    for (name, cut, rows), (x, y) in zip(pictures, spots):
        for i, r in enumerate([rows[0], *rows, rows[-1]]):  # the border repeats the edge, so stretched frames show no seam
            sheet[y - 1 + i][4 * (x - 1):4 * (x + len(r) // 4 + 1)] = r[:4] + r + r[-4:]
        frame = '' if cut == '0 0 0 0' else ' type="Frame" cut="%s"' % cut
        index.append('  <Image name="%s" xPos="%d" yPos="%d" width="%d" height="%d"%s />\n' % (name, x, y, len(rows[0]) // 4, len(rows), frame))
    write_png(OUT / (imageset + '.png'), sheet)
    write_imageset(imageset, sorted(index))
    print('%d pictures in %d x %d' % (len(pictures), wide, high))


def write_imageset(name, images):
    (OUT / (name + '.imageset')).write_text('<?xml version="1.0" encoding="UTF-8"?>\n<!-- Made by %s. -->\n<Imageset version="2" name="%s" imagefile="Images/%s.png"'
        ' nativeHorzRes="1024" nativeVertRes="768" autoScaled="false">\n%s</Imageset>\n' % (' '.join(['data/art/pack.py', *sys.argv[1:]]), name, name, ''.join(images)))


def backdrop(svg):
    name = svg.stem.capitalize() + 'Backdrop'
    subprocess.run(['rsvg-convert', svg, '-o', OUT / (name + '.png')], check=True)
    marked = [(e.get('id'), *e.get('data-cell').split(), ' type="Frame" cut="%s"' % e.get('data-cut') if e.get('data-cut') else '')
        for e in xml.parse(svg).iter() if e.get('data-cell')]
    write_imageset(name, ['  <Image name="%s" xPos="%s" yPos="%s" width="%s" height="%s"%s />\n' % cell
        for cell in marked or [('Picture', 0, 0, 1024, 768, '')]])


def own_sheet(name):
    svg = HERE / 'sheets' / (name + '.svg')
    svg.parent.mkdir(exist_ok=True)
    subprocess.run(['/usr/bin/python3', '-B', 'draw/%s.py' % name], cwd=HERE, check=True)
    render(svg)
    pack([svg], name.capitalize())
    svg.with_suffix('.png').unlink()


if __name__ == '__main__':
    if sys.argv[1:2] == ['sheet']: sys.exit(own_sheet(sys.argv[2]))
    scripts = {'scene': ('figures', 'creatures', 'things', 'motions', 'effects', 'stages', 'movemaps'), 'sounds': ('sounds',)}.get(
        ' '.join(sys.argv[1:]), ('parts', 'icons', 'people', 'backdrops', 'adventure'))
    for folder in ('parts', 'icons', 'portraits', 'backdrops', '../ui2/Images'): (HERE / folder).mkdir(parents=True, exist_ok=True)
    for script in scripts: subprocess.run(['/usr/bin/python3', '-B', 'draw/%s.py' % script], cwd=HERE, check=True)
    if len(sys.argv) > 1: sys.exit()
    files = [f for folder in PREFIX for f in sorted((HERE / folder).glob('*.svg'))]
    with ThreadPoolExecutor(os.cpu_count()) as pool:
        list(pool.map(render, files))
        list(pool.map(backdrop, sorted((HERE / 'backdrops').glob('*.svg'))))
    for name, to in ('icon', OUT.parent / 'Icon.png'), ('cursor', OUT / 'Cursor.png'): subprocess.run(['rsvg-convert', HERE / (name + '.svg'), '-o', to], check=True)
    pack(files)
    for file in files: file.with_suffix('.png').unlink()
