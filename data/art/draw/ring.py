"""The pictures of PvP: the arena behind its lobby, and the maps, bars, numbers and wreaths of rooms and matches."""
from base64 import b64encode
from math import cos, radians, sin
from kit import C, Svg, shade, spark
from parts import NUMBER_STYLES, digits, glyph, GLYPHS

NUMBER_STYLES.update(blue=(1, ('#eaf4ff', '#6aa8ff'), '#0a1c3c'), red=(1, ('#ffece6', '#ff6f5c'), '#3d0c0a'),
    gray=(1, ('#f3f6f6', '#a5b4b7'), '#141d21'), gold=(1, ('#fff6d0', '#ffba45'), '#33210f'))
GLYPHS['eye'] = 'M.8,8 Q8,-.6 15.2,8 Q8,16.6 .8,8Z M8,5 a3,3 0 1 0 .01,0z M8,6.6 a1.4,1.4 0 1 1 -.01,0z'
GLYPHS['unlocked'] = 'M8.6,7 v-2 a3.4,3.4 0 0 1 6.8,0 v1 h-1.6 v-1 a1.8,1.8 0 0 0 -3.6,0 v2 h1.4 v7 h-9.6 v-7z'
TEAMS = dict(blue=C['blue'], red=C['red'])


def photo(s, name, w, h):
    """The photos were taken in the stage."""
    with open('photos/%s.jpg' % name, 'rb') as f:
        s('<image width="%d" height="%d" xlink:href="data:image/jpeg;base64,%s"/>' % (w, h, b64encode(f.read()).decode()))


def randomMap(s):
    photo(s, 'arena', 276, 206); s.box(0, 0, 276, 206, 0, '#071015', opacity=.55)
    for x, y, turn, pips in ((106, 110, -14, ((-14, -14), (0, 0), (14, 14))), (172, 98, 12, ((-14, -14), (14, -14), (0, 0), (-14, 14), (14, 14)))):
        with s.group(transform='translate(%d %d) rotate(%d)' % (x, y, turn)):
            s.box(-30, -30, 60, 60, 11, s.d('#fffbe6', C['brassLight']), stroke=C['line'], stroke_width=2.4)
            for px, py in pips: s.path(spark(px, py, 8, .3), C['lanternDark'])


def teamBar(s, w, h, c):
    s.box(0, 0, w, h, 5, C['line']); s.box(1, 1, w - 2, h - 2, 4, s.across(shade(c, .08), shade(c, .58)))
    s.box(4, 1, w - 8, 1, 0, '#fff', opacity=.35)


def versus(s):
    s.dot(20, 20, 19, C['line']); s.dot(20, 20, 17.5, s.v(C['brassLight'], C['brassDark'])); s.dot(20, 20, 15.5, '#1b1512')
    s.text(20, 25, 'VS', 13, C['lantern'], True, 'middle')


def wreath(s, won):
    tones = ('#fffbe6', '#ffd36e', '#d98f2e') if won else ('#dfe7e8', '#a0b1b5', '#66797f')
    if won: s.oval(136, 54, 132, 54, s.r(('#ffd98a', 0, .5), ('#ffae4a', 1, 0.0)))
    for way in (1, -1):
        with s.group(transform='translate(136 52) scale(%d 1)' % way):
            s.path('M66,46 Q114,34 106,-16', stroke=tones[2], stroke_width=2, stroke_linecap='round')
            for a in range(58, -30, -15):
                for turn in ((a + 40, a - 24) if won else (a + 40,) if a % 30 == 28 else ()):
                    s.path('M0,0 Q7,-9 0,-21 Q-7,-9 0,0Z', s.v(*tones), stroke=C['line'], stroke_width=1.2,
                        transform='translate(%.1f %.1f) rotate(%d)' % (58 + 50 * cos(radians(a)), 48 * sin(radians(a)), turn))
    s.path(spark(136, 22, 18 if won else 11, .22), s.v(*tones), stroke=C['line'], stroke_width=1.6)
    for dx in (-28, 28) if won else (): s.path(spark(136 + dx, 28, 7, .22), tones[1], stroke=C['line'], stroke_width=1.2)


def banner(s, c):
    s.box(0, 0, 277, 120, 5, s.v((c, 0, .04), (c, 1, .42))); s.box(3, 118, 271, 2, 1, c)


def spotlight(s):
    s.box(0, 0, 176, 300, 3, s.r('#4a6f7c', '#16252c', at=(.5, .5, .72)))
    s.path('M60,0 h56 l52,276 h-160z', s.v(('#fff0c4', 0, .34), ('#fff0c4', 1, .02)))
    for x, y, r in ((24, 35, 7), (148, 23, 5), (156, 89, 8), (18, 125, 4), (48, 13, 3)): s.path(spark(x, y, r, .18), '#ffe08a')
    s.oval(88, 275, 62, 13, '#05090b', opacity=.5)


def dial(s):
    s.dot(52, 52, 52, C['line'], opacity=.6); s.dot(52, 52, 46, stroke=C['lit'], stroke_width=5)


def rule(s):
    s.path('M0,8.5 H110 M138,8.5 H248', stroke=C['raised']); s.path(spark(124, 8, 7), C['brass'])


def ribbon(s):
    """Behind the words of a feat."""
    fade = lambda c, a: s.across((c, 0, 0.0), (c, .25, a), (c, .75, a), (c, 1, 0.0))
    s.box(0, 2, 400, 56, 0, fade(C['line'], .72))
    for y in (0, 58): s.box(0, y, 400, 2, 0, fade(C['lantern'], 1.0))


def cells():
    """(name, width, height, what draws it at 0, 0)"""
    yield 'spotlight', 176, 300, spotlight
    yield 'map-duel', 276, 206, lambda s: photo(s, 'duel', 276, 206)
    yield 'map-fight', 276, 206, lambda s: photo(s, 'fight', 276, 206)
    yield 'map-random', 276, 206, randomMap
    for team, c in TEAMS.items(): yield 'banner-' + team, 277, 120, lambda s, c=c: banner(s, c)
    for name, won in ('won', True), ('lost', False): yield 'wreath-' + name, 272, 112, lambda s, won=won: wreath(s, won)
    yield 'dial', 104, 104, dial
    yield 'ribbon', 400, 60, ribbon
    for name, style, scale in ('large', 'gold', 2.5), ('blue', 'blue', 1.33), ('red', 'red', 1.33), ('gray', 'gray', .85), ('gold', 'gold', .85):
        for n in '0123456789': yield '%s-%s' % (name, n), round(16 * scale), round(24 * scale), lambda s, a=(n, style, scale): digits(s, 0, 0, *a)
    yield 'versus', 40, 40, versus
    for team, c in dict(TEAMS, random=C['lit']).items(): yield 'bar-' + team, 320, 36, lambda s, c=c: teamBar(s, 320, 36, c)
    for team, c in TEAMS.items():
        yield 'score-' + team, 84, 36, lambda s, c=c: s.box(0, 0, 84, 36, 3, s.v((c, 0, .55), (shade(c, .5), 1, .9)))
        yield 'head-' + team, 562, 24, lambda s, c=c: teamBar(s, 562, 24, c)
    yield 'spark', 32, 32, lambda s: s.path(spark(16, 16, 15), '#fff3c4', stroke=C['lanternDark'], stroke_width=1)
    yield 'rule', 248, 16, rule
    for name in 'eye', 'unlocked': yield name, 16, 16, lambda s, name=name: glyph(s, 0, 0, name, '#fff')


if __name__ == '__main__':
    s = Svg(1024, 768); photo(s, 'arena', 1024, 768); s.box(0, 0, 1024, 768, 0, '#071015', opacity=.62); s.save('backdrops/arena.svg')
    s, x, y, shelf = Svg(1024, 0), 2, 2, 0
    for name, w, h, draw in cells():
        if x + w > 1022: x, y, shelf = 2, y + shelf + 2, 0
        with s.cell(name, x, y, w, h), s.group(transform='translate(%d %d)' % (x, y)): draw(s)
        x, shelf = x + w + 2, max(shelf, h)
    s.h = y + shelf + 2
    s.save('sheets/ring.svg')
