"""The pictures behind whole screens, 1024 x 768 with a rim for other screens, and the heroes before them."""
from kit import C, Svg, spark
from scenes import H, MORNING, W, hall, vista
import people


def person(s, i, x, y, k, tilt=0, swing=None):
    """A figure on its feet, with a shadow."""
    s.oval(x, y, 44 * k, 11 * k, '#05090b', opacity=.42)
    with s.group(transform='translate(%g %g) scale(%g) rotate(%g) translate(-48 -194)' % (x, y, k, tilt)): people.figure(s, i, swing)


LETTERS = (  # the name, 100 high: (advance, path)
    (118, 'M4,100 V92 L12,88 L16,13 L6,8 V0 H35 L57,57 L79,0 H108 V8 L98,13 L102,88 L110,92 V100 H74 V92 L82,88 L80,36 L57,94 H51 L28,38 L26,88 L34,92 V100Z'),
    (46, 'M2,0 H38 V8 L29,12 V88 L38,92 V100 H2 V92 L11,88 V12 L2,8Z'),
    (86, 'M2,0 H46 Q79,2 79,29 Q79,48 59,55 L78,88 L87,92 V100 H65 L41,59 H29 V88 L38,92 V100 H2 V92 L11,88 V12 L2,8Z M29,13 V46 H42 Q59,45 59,29 Q59,14 42,13Z'),
    (101, 'M0,0 H36 V8 L28,12 L50,70 L70,12 L61,8 V0 H94 V8 L86,12 L54,100 H42 L9,12 L0,8Z'),
    (104, 'M50,-3 a53,53 0 1 1 -.01,0z M50,14 a34,36 0 1 0 .01,0z'))


def logo(s, x, y, k=1.0):
    with s.group(transform='translate(%g %g) scale(%g)' % (x, y, k)):
        s.dot(401, 50, 120, s.r(('#ffd98a', 0, .75), ('#ffae4a', .4, .28), ('#ffae4a', 1, 0.0)))
        gold = s.ramp('gradientUnits="userSpaceOnUse" x1="0" y1="0" x2="0" y2="100"',
            ('#fffbe6', '#ffe2a0', ('#e9a945', .52), ('#b56f24', .56), '#f0bf62'))
        for under in (2, 1, 0):
            at = 0
            for step, d in LETTERS:
                t = 'translate(%g %g)' % (at, 5 if under == 2 else 0)
                if under:
                    s.path(d, '#1a1210', stroke='#1a1210', stroke_width=12 if under == 2 else 9, stroke_linejoin='round',
                        fill_rule='evenodd', transform=t, opacity=.55 if under == 2 else 1)
                else: s.path(d, gold, stroke='#fff6d8', stroke_width=1.4, stroke_opacity=.75, fill_rule='evenodd', transform=t)
                at += step
        s.path(spark(401, 50, 25, .2), s.r('#ffffff', '#ffe08a', '#ff9f3a'), stroke='#1a1210', stroke_width=3)


RIM_X, RIM_Y = 868, 32  # as far as two screens side by side show
SPOILT = 12  # by the filters, at both ends


def wide(scenery, front=lambda s: None):
    """The scenery goes on beyond its edges as in a mirror; what stands in front is there once."""
    s = Svg(W + 2 * RIM_X, H + 2 * RIM_Y)
    s('<g id="Wide" data-cell="%d 0 %d %d"/><g id="Picture" data-cell="%d %d %d %d"/>' % (SPOILT, W + 2 * (RIM_X - SPOILT), H + 2 * RIM_Y, RIM_X, RIM_Y, W, H))
    edge = s.define('<clipPath id="ID"><rect width="%d" height="%d"/></clipPath>' % (W, H))
    with s.group(transform='translate(%d %d)' % (RIM_X, RIM_Y)):
        with s.group(id='scenery', clip_path='url(#%s)' % edge): scenery(s)
        for x in -1, 0, 1:
            for y in -1, 0, 1:
                if x or y: s('<use href="#scenery" transform="translate(%d %d) scale(%d %d)"/>' % (2 * W * (x > 0), 2 * H * (y > 0), -1 if x else 1, -1 if y else 1))
        with s.group(clip_path='url(#%s)' % edge): front(s)
    return s


def title(s):
    person(s, 5, 92, 690, 1.3); person(s, 2, 226, 716, 1.3); person(s, 0, 788, 716, 1.3); person(s, 3, 916, 690, 1.3)
    logo(s, 285, 84)


def loading(s): vista(s, MORNING, 23)


def heroes(s):
    """What the loading page puts before its vista."""
    for i, c in enumerate(people.CLASSES):
        x, y = i % 4 * 256, i // 4 * 340
        with s.cell(c['name'].lower(), x, y, 256, 340): person(s, i, x + 118, y + 322, 1.55)
    with s.cell('logo', 0, 680, 580, 244): logo(s, 52, 752)
    with s.cell('rule', 600, 690, 320, 20):
        for stroke, width in (C['line'], 4), (C['brassLight'], 2): s.path('M600,700 H748 M772,700 H920', stroke=stroke, stroke_width=width, opacity=.6 if width == 4 else 1)
        s.path(spark(760, 700, 9), C['lantern'], stroke=C['line'], stroke_width=2)
    with s.cell('spark', 600, 720, 32, 32): s.path(spark(616, 736, 15, .2), '#fff3c4', stroke=C['lanternDark'], stroke_width=1)


def icon(s):
    """Of the game's window: the last letter of its name."""
    gold = s.v('#fffbe6', '#ffe2a0', ('#e9a945', .52), ('#b56f24', .56), '#f0bf62')
    s.dot(32, 32, 31, C['line']); s.dot(32, 32, 28, gold)
    s.dot(32, 32, 18.5, C['line']); s.dot(32, 32, 16.5, s.r('#4d7482', '#1b2c34'))
    s.path(spark(32, 32, 17, .2), s.r('#ffffff', '#ffe08a', '#ff9f3a'), stroke='#1a1210', stroke_width=1.5)


if __name__ == '__main__':
    for name, s in ('title', wide(vista, title)), ('hall', wide(lambda s: hall(s, dais=False), hall)), ('loading', wide(loading)): s.save('backdrops/%s.svg' % name)
    s = Svg(W, 924); heroes(s); s.save('backdrops/heroes.svg')
    s = Svg(64, 64); icon(s); s.save('icon.svg')
