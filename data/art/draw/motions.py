"""Motions: poses of whole bodies at points in time, written as keyed tracks of single parts."""
import xml.etree.ElementTree as xml
from math import cos, pi, radians, sin
from puppet import SCALE, save_xml, words

REST = (0, 0, 0, 1, 1, 1)  # turn, x, y, sx, sy, alpha
NAMES = 'turn x y sx sy alpha'.split()
LATE = {'Back': .07, 'Hair': .06, 'Head': .03}  # what hangs or follows arrives later


# ---- people: angles of limbs count forwards from hanging down, those of legs and upper arms seen from the ground ----

THIGH, SOLE = 34, ((-12, 43), (8, 43), (29, 43))


def reach(a, b):
    """Where a leg ends below the hip: the lowest point of its sole, for thigh a and shin b."""
    a, b = radians(a), radians(b)
    return max((THIGH * cos(a) + y * cos(b) - x * sin(b), THIGH * sin(a) + x * cos(b) + y * sin(b)) for x, y in SOLE)


def man(lean=0, nod=0, near=(-24, 64), far=(6, 60), wrist=-48, legN=(-12, -2), legF=(13, 1), air=0, x=0, breath=0, cape=6, hair=None, roll=0, lie=0, eyes=1,
        alpha=1, squash=0, shield=0, up=0, twist=0):
    low = max(reach(*legN)[0], reach(*legF)[0])
    hang = lambda a, x=0: (-a, x, 0, 1, 1, 1)  # twist brings the near shoulder forward
    return {
        'Root': (roll, x, -air - lie, 1 + squash, 1 - squash, alpha), 'Hips': (lean * .15, 0, 77 - low, 1, 1, 1),
        'Torso': (lean * .85, 0, 0, 1 - breath * .4, 1 + breath, 1), 'Head': (nod - lean * .6, 0, -up, 1, 1, 1), 'Eyes': (0, 0, 0, 1, eyes, 1),
        'ArmNear': hang(near[0] + lean, twist), 'ForeNear': hang(near[1]), 'Weapon': (wrist, 0, 0, 1, 1, 1),
        'ArmFar': hang(far[0] + lean, -twist * .6), 'ForeFar': hang(far[1]), 'Support': (shield + (far[0] + far[1]) - 60, 0, 0, 1, 1, 1),
        'LegNear': hang(legN[0] + lean * .15), 'ShinNear': hang(legN[1] - legN[0]), 'LegFar': hang(legF[0] + lean * .15), 'ShinFar': hang(legF[1] - legF[0]),
        'Back': (cape - lean, 0, 0, 1, 1, 1), 'Hair': ((cape if hair is None else hair) - lean * .4 - nod, 0, 0, 1, 1, 1)}


STAND = man()
LUNGE = dict(legN=(-30, -44), legF=(42, 2))
FLAT = dict(roll=-88, lie=31, x=72, legN=(8, 4), legF=(20, -10), near=(-34, 20), far=(26, 20), wrist=20, nod=-8, cape=0, hair=0, eyes=.1)


def run(beat, lean, arms, lift, cape):
    """Eight poses a cycle. While a sole is on the ground, its lowest point moves back evenly, so it doesn't slide."""
    step = 21
    thigh = lambda b, x: min(range(-140, 141), key=lambda a: abs(reach(a / 2, b)[1] - x)) / 2
    leg = [(thigh(b, 30 - i * step), b) for i, b in enumerate((14, -4, -18, -40))] + [(-30, -76), (2, -102), (36, -84), (58, -20)]
    keys = []
    for i in range(9):
        n, f = leg[i % 8], leg[(i + 4) % 8]
        s = cos(i * pi / 4)  # near leg in front
        keys.append((i * beat / 8, man(lean, nod=2 + 3 * cos(i * pi / 2), near=(-8 - arms * s, 74 - 16 * s), far=(2 + arms * s, 78 + 14 * s), wrist=-46 + 10 * s, legN=n, legF=f,
            air=lift * (i % 4 == 3), cape=cape + 7 * sin(i * pi / 2), hair=cape * .8 + 9 * sin(i * pi / 2 + .6), shield=-6 * s), 'line'))
    return beat, 1, keys, step / (beat / 8) * SCALE


def people():
    m = {}
    m['Stand'] = 2.6, 1, [(0, man(cape=4, hair=2), 'soft'), (1.3, man(lean=1.5, nod=-1.5, near=(-27, 68), far=(9, 63), breath=.028, cape=9, hair=7, up=1), 'soft'), (2.6, man(cape=4, hair=2), 'soft')]
    m['Run'] = run(.52, 11, 38, 6, 34)
    m['Dash'] = run(.34, 27, 26, 10, 62)
    m['AtkA1'] = .5, 0, [(0, STAND, 'soft'), (.12, man(-13, 4, (172, 40), (48, 60), -20, (-10, -26), (16, 4), x=-5, cape=-6, twist=-6), 'out'),
        (.2, man(16, -2, (74, 8), (-34, 40), 52, **LUNGE, x=14, cape=36, twist=18), 'in'), (.27, man(20, 2, (28, 6), (-44, 40), 66, **LUNGE, x=17, cape=44, twist=17), 'out'),
        (.36, man(17, 2, (20, 12), (-38, 44), 62, **LUNGE, x=16, cape=22, twist=13), 'soft'), (.5, STAND, 'back')]
    m['AtkA2'] = .5, 0, [(0, STAND, 'soft'), (.12, man(12, 2, (-62, 30), (40, 50), 78, (14, -20), (30, -2), x=4, cape=20), 'out'),
        (.2, man(2, -6, (88, 4), (-20, 50), 40, **LUNGE, x=14, cape=30, twist=18), 'in'), (.27, man(-9, -8, (166, 6), (-36, 54), 44, (-24, -40), (36, 4), x=15, air=2, cape=12, twist=6), 'out'),
        (.37, man(-6, -6, (162, 12), (-30, 56), 36, (-22, -38), (34, 4), x=14, cape=-2, twist=3), 'soft'), (.5, STAND, 'back')]
    m['AtkB1'] = .7, 0, [(0, STAND, 'soft'), (.2, man(-16, 8, (-64, 104), (66, 20), 66, (-26, -40), (26, 8), x=-9, cape=-4, twist=-7), 'out'), (.26, man(-18, 9, (-68, 108), (68, 18), 66, (-28, -42), (26, 8), x=-11, cape=2, twist=-8), 'line'),
        (.33, man(24, -4, (88, 2), (-58, 20), 118, (-46, -60), (56, -2), x=30, cape=52, twist=20), 'in'), (.4, man(27, -4, (90, 0), (-62, 20), 118, (-48, -62), (58, -2), x=34, cape=58, twist=21), 'out'),
        (.52, man(22, -2, (84, 6), (-52, 30), 114, (-44, -58), (54, -2), x=31, cape=26, twist=15), 'soft'), (.7, STAND, 'back')]
    m['DownAtk'] = .75, 0, [(0, STAND, 'soft'), (.12, man(22, 4, (-30, 40), (-30, 40), 20, (42, -34), (50, -30), squash=.05, cape=8), 'out'),
        (.3, man(-12, 14, (164, 30), (150, 40), 10, (40, -50), (64, -40), air=54, x=12, cape=30, squash=-.04), 'out'), (.38, man(10, 18, (120, 14), (60, 60), 60, (30, -60), (60, -50), air=44, x=18, cape=60), 'soft'),
        (.46, man(40, 10, (36, 6), (-20, 40), 96, (-34, -70), (66, -4), x=24, squash=.08, cape=96), 'in'), (.58, man(34, 8, (32, 12), (-24, 40), 94, (-34, -68), (62, -4), x=24, cape=50), 'soft'), (.75, STAND, 'back')]
    m['Cast'] = .9, 0, [(0, STAND, 'soft'), (.2, man(8, 10, (10, 70), (20, 80), -24, (10, -10), (18, -8), cape=0, eyes=.2), 'out'), (.42, man(-9, -12, (168, 8), (96, 24), 100, (-12, -16), (14, 6), air=3, cape=30, breath=.04), 'soft'),
        (.56, man(-11, -13, (171, 8), (100, 24), 104, (-13, -17), (14, 6), air=5, cape=40, breath=.05), 'soft'), (.64, man(17, -2, (86, 4), (80, 6), 44, (-26, -40), (36, 2), x=10, cape=50, twist=18), 'in'),
        (.74, man(15, -1, (82, 8), (76, 10), 42, (-24, -38), (34, 2), x=10, cape=24, twist=14), 'soft'), (.9, STAND, 'back')]
    hurt = man(-24, -14, (40, 50), (66, 40), 50, (-16, -30), (26, 20), x=-12, eyes=.2, cape=-22, squash=-.03)
    m['Hit'] = .38, 0, [(0, STAND, 'soft'), (.05, hurt, 'out'), (.15, man(-18, -6, (30, 60), (54, 50), 44, (-14, -26), (22, 14), x=-14, eyes=.2, cape=14), 'soft'), (.38, STAND, 'back')]
    m['Down'] = .8, 0, [(0, hurt, 'out'), (.2, man(-26, -20, (100, 40), (110, 30), 60, (20, -30), (40, 10), roll=-42, air=40, x=20, eyes=.1, cape=40), 'out'), (.38, man(**FLAT, squash=.05), 'in'),
        (.48, man(**{**FLAT, 'lie': 46, 'legN': (30, 0), 'legF': (40, -16), 'near': (-40, 40)}), 'out'), (.6, man(**FLAT, squash=.03), 'in'), (.8, man(**FLAT), 'soft')]
    m['Rise'] = .7, 0, [(0, man(**FLAT), 'soft'), (.16, man(30, 14, (-50, 30), (60, 60), 50, (60, -20), (80, -10), roll=-62, lie=24, x=56, cape=0), 'soft'), (.4, man(36, 4, (20, 30), (0, 60), 40, (-10, -80), (72, -6), cape=20), 'soft'),
        (.55, man(-4, -4, (-20, 60), (8, 64), 6, cape=-6, squash=-.02), 'out'), (.7, STAND, 'soft')]
    m['Die'] = 1.5, 0, [(0, hurt, 'out'), (.25, man(14, 16, (10, 40), (20, 70), 40, (-16, -40), (22, -6), x=-10, eyes=.3, cape=14), 'soft'), (.6, man(10, 26, (4, 10), (6, 14), 70, (-4, -88), (8, -86), x=-8, eyes=.2, cape=4, squash=.02), 'in'),
        (.85, man(-6, -8, (-10, 10), (0, 10), 80, (-6, -88), (6, -86), x=-8, eyes=.1, cape=0), 'soft'), (1.15, man(**FLAT, squash=.03), 'in'), (1.28, man(**{**FLAT, 'lie': 34}), 'out'), (1.5, man(**FLAT), 'soft')]
    float_ = lambda **k: man(**{**dict(lean=5, nod=6, near=(-10, 24), far=(12, 26), wrist=50, legN=(-12, -40), legF=(4, -24), air=20, cape=22), **k})
    m['Ghost'] = 2.4, 1, [(0, float_(), 'soft'), (1.2, float_(air=31, lean=8, near=(4, 30), far=(26, 30), legN=(-18, -48), legF=(-2, -34), cape=34, hair=24), 'soft'), (2.4, float_(), 'soft')]
    m['Revive'] = 1.1, 0, [(0, float_(), 'soft'), (.35, float_(air=44, lean=-10, nod=-14, near=(60, 20), far=(70, 20), cape=50), 'out'), (.55, man(24, 8, (-20, 50), (-10, 60), 30, (36, -40), (48, -30), squash=.07, cape=-10), 'in'),
        (.8, man(-10, -12, (166, 8), (150, 20), 96, (-8, -8), (8, 8), squash=-.03, breath=.03, cape=20), 'out'), (.92, man(-8, -10, (163, 10), (146, 24), 94, (-8, -8), (8, 8), cape=8), 'soft'), (1.1, STAND, 'soft')]
    m['Join'] = .75, 0, [(0, man(4, 12, (60, 40), (80, 30), 30, (20, -40), (50, -40), air=150, alpha=0, cape=70, squash=-.1), 'line'), (.26, man(6, 10, (90, 30), (100, 20), 30, (10, -30), (40, -30), air=26, cape=100, squash=-.08), 'in'),
        (.32, man(34, 8, (-30, 40), (10, 60), 50, (44, -44), (64, -26), squash=.12, cape=70), 'in'), (.44, man(28, 0, (-26, 44), (10, 60), 46, (36, -36), (54, -20), squash=.03, cape=10), 'soft'), (.6, man(-5, -5, (-22, 60), (8, 66), 0, squash=-.03, cape=-6), 'out'), (.75, STAND, 'soft')]
    m['Leave'] = .7, 0, [(0, STAND, 'soft'), (.2, man(30, -8, (-44, 30), (-30, 40), 40, (44, -44), (56, -34), squash=.1, cape=4), 'out'), (.32, man(-4, -18, (170, 4), (164, 8), 100, (-14, -36), (10, -20), air=40, squash=-.12, cape=-30), 'in'),
        (.7, man(-2, -16, (173, 4), (168, 6), 104, (-10, -30), (4, -16), air=230, squash=-.12, alpha=0, cape=-40), 'out')]
    wave = lambda e, t: man(-3, t, far=(104, e), shield=-e * .6, breath=.02, cape=6, twist=-8)
    m['Greeting'] = 1.7, 0, [(0, STAND, 'soft'), (.25, wave(24, -6), 'back'), (.45, wave(78, 5), 'soft'), (.65, wave(20, -5), 'soft'), (.85, wave(78, 5), 'soft'), (1.05, wave(24, -4), 'soft'),
        (1.3, man(24, 16, (-24, 56), (20, 90), -54, cape=10, eyes=.2), 'soft'), (1.45, man(24, 16, (-24, 56), (20, 90), -54, cape=6, eyes=.2), 'soft'), (1.7, STAND, 'soft')]
    m['Flourish'] = 1.8, 0, [(0, STAND, 'soft'), (.2, man(6, 4, (-30, 40), (10, 60), 30, (10, -10), (16, -6), cape=0), 'out'), (.45, man(-6, -8, (100, 20), (20, 60), 250, cape=20, up=1), 'soft'), (.7, man(-6, -8, (106, 24), (24, 60), 420, cape=10), 'soft'),
        (.95, man(14, 2, (76, 8), (-40, 60), 432, **LUNGE, x=8, cape=40, twist=16), 'back'), (1.45, man(13, 0, (78, 10), (-38, 62), 430, **LUNGE, x=8, cape=18, breath=.02, twist=15), 'soft'), (1.8, {**STAND, 'Weapon': (312, 0, 0, 1, 1, 1)}, 'soft')]
    hop = lambda h: man(-6, -16, (172, 4), (156, 14), 100, (30, -50), (44, -40), air=h, squash=-.05, cape=-10)
    dip = man(18, 4, (-20, 70), (20, 80), -40, (34, -30), (42, -24), squash=.06, cape=30)
    m['Cheer'] = 1.6, 0, [(0, STAND, 'soft'), (.16, dip, 'out'), (.38, hop(44), 'out'), (.58, dip, 'in'), (.8, hop(50), 'out'), (1.02, dip, 'in'), (1.2, man(-8, -14, (170, 6), (20, 60), 100, cape=0), 'back'), (1.4, man(-7, -13, (168, 8), (20, 62), 98, cape=4), 'soft'), (1.6, STAND, 'soft')]
    ha = lambda k: man(-10 + 5 * k, -16 + 8 * k, (-34, 70), (-20, 104), -50, eyes=.2, breath=.03 - .05 * k, up=2 - 3 * k, cape=6 + 6 * k)
    m['Laugh'] = 1.7, 0, [(0, STAND, 'soft'), (.2, man(10, 10, (-30, 70), (0, 100), -46, eyes=.3, cape=0), 'out')] + [(.36 + i * .12, ha(i % 2), 'soft') for i in range(9)] + [(1.7, STAND, 'soft')]
    rest = lambda n, **k: man(-4, n, (-6, 128), (-14, 90), 12, **k)
    m['Rest'] = 2.6, 0, [(0, STAND, 'soft'), (.3, man(4, 4, (20, 80), (0, 60), -20, cape=4), 'out'), (.55, rest(4, cape=10), 'back'), (1., rest(-10, up=1, breath=.02), 'soft'), (1.5, rest(-12), 'soft'), (1.8, rest(8, up=1, breath=.02), 'soft'), (2.2, rest(6), 'soft'), (2.6, STAND, 'soft')]
    return m


def archer():
    """Other attacks for who shoots: the near hand holds the bow or the barrel forward."""
    aim = lambda lean, e, w, **k: man(lean, -lean * .4, (84, 4), (70, e), w, **{**dict(legN=(-20, -34), legF=(30, 4), twist=20), **k})
    m = {}
    m['AtkA1'] = .55, 0, [(0, STAND, 'soft'), (.14, aim(-4, 70, 2, cape=12), 'out'), (.26, aim(-9, 110, 1, x=-3, cape=8), 'out'), (.3, aim(-15, 20, -10, x=-9, cape=-10, squash=-.02), 'in'), (.4, aim(-6, 40, 0, x=-5, cape=16), 'soft'), (.55, STAND, 'back')]
    m['AtkA2'] = .55, 0, [(0, STAND, 'soft'), (.14, man(14, -10, (76, 4), (60, 70), -8, (10, -74), (66, -4), cape=20), 'out'), (.26, man(10, -10, (80, 4), (60, 112), -6, (10, -76), (66, -4), x=-2, cape=14), 'out'),
        (.3, man(2, -8, (90, 4), (60, 24), -14, (8, -74), (62, -4), x=-7, cape=-4), 'in'), (.4, man(8, -8, (80, 8), (56, 40), -4, (8, -74), (62, -4), x=-4, cape=20), 'soft'), (.55, STAND, 'back')]
    m['AtkB1'] = .85, 0, [(0, STAND, 'soft'), (.18, aim(4, 70, 4, cape=10, legN=(10, -30), legF=(30, -20)), 'out'), (.34, man(-20, -6, (108, 4), (84, 112), 40, (20, -40), (44, -30), air=42, x=-4, cape=30, twist=18), 'out'), (.44, man(-20, -6, (106, 4), (84, 116), 40, (20, -40), (44, -30), air=44, x=-4, cape=44, twist=18), 'soft'),
        (.48, man(-28, -2, (112, 4), (80, 20), 26, (26, -30), (54, -20), air=42, x=-16, cape=10, twist=18), 'in'), (.62, man(16, 4, (60, 30), (20, 50), -6, (30, -40), (46, -26), x=-18, squash=.08, cape=70), 'in'), (.85, STAND, 'back')]
    return m


# ---- the kiln that walks: the same poses twice as large, slow and heavy ----

def titan():
    g = lambda *a, **k: man(*a, **{**dict(near=(-12, 14), far=(14, 16), wrist=0), **k})
    step = lambda i, n, f, air=0, **k: (i * .21, g(5 + 3 * (i % 2), 4 * sin(i * pi / 2 + .8), near=(-12 - 20 * cos(i * pi / 4), 16), far=(14 + 20 * cos(i * pi / 4), 18), legN=n, legF=f, air=air, **k), 'soft')
    n = [(24, 6), (14, -4), (-4, -8), (-20, -24), (-16, -44), (8, -40), (30, -18), (32, 4)]
    m = {name: (length * 1.5, loop, [(t * 1.5, pose, e) for t, pose, e in keys]) for name, (length, loop, keys, *_) in people().items()}
    stand = g()
    m['Stand'] = 3.4, 1, [(0, stand, 'soft'), (1.7, g(3, -3, near=(-15, 20), far=(18, 22), breath=.025, up=2), 'soft'), (3.4, stand, 'soft')]
    m['Run'] = 1.68, 1, [step(i, n[i % 8], n[(i + 4) % 8], squash=.025 * (i % 4 == 1)) for i in range(9)], 14 / .21 * 2 * SCALE
    m['Dash'] = .96, 1, [(t * .57, {**p, 'Torso': (20, *p['Torso'][1:])}, e) for t, p, e in m['Run'][2]], 14 / .12 * 2 * SCALE
    m['AtkA1'] = 1.3, 0, [(0, stand, 'soft'), (.45, g(-18, -6, near=(176, 24), far=(20, 40), legN=(-10, -20), legF=(14, 4), x=-8, breath=.03), 'out'), (.56, g(-20, -7, near=(182, 26), far=(20, 42), legN=(-10, -20), legF=(14, 4), x=-9, breath=.04), 'line'),
        (.68, g(34, 4, near=(40, 6), far=(-30, 20), legN=(-30, -44), legF=(40, 2), x=22, squash=.05, twist=14), 'in'), (.76, g(31, 3, near=(44, 8), far=(-30, 20), legN=(-30, -44), legF=(40, 2), x=22, twist=14), 'out'), (.95, g(32, 3, near=(41, 7), far=(-28, 20), legN=(-30, -44), legF=(40, 2), x=22, twist=14), 'soft'), (1.3, stand, 'soft')]
    m['AtkA2'] = 1.2, 0, [(0, stand, 'soft'), (.4, g(-6, 4, near=(-80, 50), far=(40, 40), legN=(-14, -24), legF=(18, 4), x=-8, twist=-12), 'out'), (.56, g(18, -2, near=(92, 10), far=(-40, 30), legN=(-26, -40), legF=(36, 2), x=18, twist=22), 'in'),
        (.68, g(16, -4, near=(132, 24), far=(-46, 30), legN=(-26, -40), legF=(36, 2), x=20, twist=14), 'out'), (.85, g(14, -4, near=(126, 26), far=(-44, 30), legN=(-26, -40), legF=(36, 2), x=19, twist=12), 'soft'), (1.2, stand, 'soft')]
    m['AtkB1'] = m['Cast'] = 1.7, 0, [(0, stand, 'soft'), (.5, g(24, 14, near=(10, 60), far=(40, 60), eyes=.3), 'out'), (.75, g(27, 16, near=(8, 64), far=(38, 64), eyes=.2, squash=.03), 'soft'), (.9, g(-20, -14, near=(-60, 20), far=(60, 10), legN=(-20, -34), legF=(28, 4), breath=.06), 'back'),
        (1.3, g(-18, -12, near=(-56, 24), far=(58, 14), legN=(-20, -34), legF=(28, 4), breath=.04), 'soft'), (1.7, stand, 'soft')]
    m['DownAtk'] = 1.3, 0, [(0, stand, 'soft'), (.4, g(-10, 6, near=(-30, 30), far=(40, 30), legN=(-6, -6), legF=(78, 0)), 'out'), (.52, g(14, 8, near=(20, 20), far=(0, 20), legN=(-10, -14), legF=(24, 4), x=10, squash=.05), 'in'), (.8, g(12, 6, near=(16, 20), far=(4, 20), legN=(-10, -14), legF=(24, 4), x=10), 'soft'), (1.3, stand, 'soft')]
    hurt = g(-12, -10, near=(20, 30), far=(40, 30), eyes=.3, x=-4)
    m['Hit'] = .5, 0, [(0, stand, 'soft'), (.08, hurt, 'out'), (.5, stand, 'soft')]
    m['Die'] = 2.6, 0, [(0, hurt, 'out'), (.5, g(20, 20, near=(-10, 10), far=(10, 10), legN=(-6, -60), legF=(10, -50), eyes=.5, squash=.03), 'in'), (1.1, g(12, 16, near=(-20, 10), far=(0, 10), legN=(-6, -70), legF=(10, -64), eyes=.3), 'soft'),
        (1.8, g(60, 30, near=(-10, 6), far=(0, 6), legN=(-8, -88), legF=(8, -86), eyes=.1, squash=.05), 'in'), (2.6, g(58, 30, near=(-12, 6), far=(0, 6), legN=(-8, -88), legF=(8, -86), eyes=.05), 'soft')]
    return {name: (length, loop, [(t, {p: (v[0], 2 * v[1], 2 * v[2], *v[3:]) for p, v in pose.items()}, e) for t, pose, e in keys], *speed) for name, (length, loop, keys, *speed) in m.items()}


# ---- beasts: one body that squashes and leaps, and limbs that know five states ----

def slime_limbs(state, p): return {'Hat': (0, 0, -6 if state == 'air' else 0, 1, 1, 1), 'Weapon': (16 * sin(2 * pi * p), 0, -8 if state == 'air' else 3 * sin(2 * pi * p), 1, 1, 1), 'Tail': (0, -8 if state == 'air' else 0, 0, 1, 1, 0 if state == 'air' else 1)}


def crawler_limbs(state, p):
    if state == 'run': return {leg: (-34 * sin(2 * pi * (p + at)), 0, -7 * max(0, cos(2 * pi * (p + at))), 1, 1, 1) for leg, at in zip(('LegA', 'LegB', 'LegC', 'LegD'), (0, .5, .5, 0))}
    turn = dict(stand=(0, 0, 0, 0), air=(-40, 40, -30, 50), crouch=(-20, 16, -16, 22), lie=(-70, 60, -50, 76))[state]
    return {leg: (a, 0, 0, 1, 1, 1) for leg, a in zip(('LegA', 'LegB', 'LegC', 'LegD'), turn)}


def hound_limbs(state, p):
    rows = dict(stand=((-4, 6), (16, -20), (-12, 14), (8, -12)), air=((-62, 20), (54, 10), (-74, 30), (64, 6)), crouch=((-34, 62), (-34, 70), (-42, 70), (-26, 60)), lie=((-50, 40), (40, 30), (-66, 50), (56, 20)))
    if state == 'run': rows['run'] = [(-10 - 46 * sin(q), 12 + 62 * max(0, cos(q)) * (1 if i % 2 == 0 else .8)) for i, q in enumerate(2 * pi * (p + at) for at in (0, .42, .12, .54))]
    return {part: (a, 0, 0, 1, 1, 1) for leg, (thigh, shin) in zip('ABCD', rows[state]) for part, a in (('Leg' + leg, thigh), ('Shin' + leg, shin))}


def beast(limbs, beat, lift, speed, spin=0, low=0, hover=0):
    """spin: how far the body turns in its whirl; low: how far it sinks when its legs fold; hover: it falls from there."""
    def t(x=0, air=0, sq=0, lean=0, head=0, tail=0, eyes=1, alpha=1, turn=0, jaw=0, state='stand', p=0):
        sink = hover if state == 'lie' else low if state in ('crouch', 'lie') else 0
        return {'Root': (turn, x, -air, 1 + sq, 1 - sq, alpha), 'Body': (lean, 0, sink, 1, 1, 1), 'Head': (head - lean * .6, 0, 0, 1, 1, 1), 'Jaw': (jaw, 0, 0, 1, 1, 1), 'Tail': (tail, 0, 0, 1, 1, 1), 'Eyes': (0, 0, 0, 1, eyes, 1), **limbs(state, p)}
    m, s = {}, t()
    m['Stand'] = 2, 1, [(0, t(p=0), 'soft'), (.5, t(sq=-.02, head=-2, tail=6, p=.25), 'soft'), (1, t(sq=.03, head=3, tail=0, p=.5), 'soft'), (1.5, t(sq=0, head=0, tail=-6, p=.75), 'soft'), (2, t(p=1), 'soft')]
    if beat > .5:  # hops
        hop = [(0, t(sq=.2, state='crouch')), (.18, t(sq=-.16, air=lift * .5, lean=-4, state='air')), (.42, t(sq=-.04, air=lift, lean=2, state='air')), (.66, t(sq=-.12, air=lift * .45, lean=6, state='air')), (.8, t(sq=.22, state='crouch')), (.9, t(sq=.1)), (1, t(sq=.2, state='crouch'))]
        pace = lambda k: [(q * beat * k, pose, 'soft') for q, pose in hop]
    else: pace = lambda k: [(i * beat * k / 8, t(air=lift * max(0, sin(i * pi / 4)), lean=6 * sin(i * pi / 4 + .8) + 9 * (k < 1), head=5 * sin(i * pi / 4 + 2), tail=24 + 10 * sin(i * pi / 4), state='run', p=i / 8), 'line') for i in range(9)]
    m['Run'], m['Dash'] = (beat, 1, pace(1), speed), (beat * .65, 1, pace(.65), speed / .65)
    m['AtkA1'] = .7, 0, [(0, s, 'soft'), (.22, t(x=-16, sq=.1, lean=-8, head=-14, tail=-20, state='crouch'), 'out'), (.32, t(x=40, air=10, sq=-.1, lean=10, head=14, jaw=34, tail=30, state='air'), 'in'), (.38, t(x=46, sq=.08, lean=8, head=10, jaw=0, tail=10, state='crouch'), 'out'), (.7, s, 'back')]
    m['AtkA2'] = .9, 0, [(0, s, 'soft'), (.22, t(x=-8, sq=.18, head=8, state='crouch'), 'out'), (.42, t(x=20, air=70, sq=-.14, lean=-16, head=-10, jaw=20, state='air'), 'out'), (.5, t(x=28, air=66, lean=8, jaw=30, state='air'), 'soft'), (.6, t(x=40, sq=.26, lean=6, jaw=0, state='crouch'), 'in'), (.9, s, 'back')]
    m['AtkB1'] = 1, 0, [(0, s, 'soft'), (.25, t(x=-18, sq=.14, lean=-14, tail=-30, state='crouch'), 'out'), (.4, t(x=10, air=20, lean=spin * .4, tail=40, jaw=20, state='air'), 'in'), (.55, t(x=40, air=24, lean=spin, tail=40, jaw=20, state='air'), 'line'), (.66, t(x=48, sq=.16, lean=spin, state='crouch'), 'in'), (1, {**t(), 'Body': (spin, 0, 0, 1, 1, 1), 'Head': (0, 0, 0, 1, 1, 1)}, 'back')]
    m['DownAtk'] = .9, 0, [(0, s, 'soft'), (.2, t(sq=.2, state='crouch'), 'out'), (.45, t(x=14, air=100, sq=-.16, lean=-10, state='air'), 'out'), (.6, t(x=24, sq=.3, lean=8, jaw=20, state='crouch'), 'in'), (.9, s, 'back')]
    m['Cast'] = 1.1, 0, [(0, s, 'soft'), (.2, t(sq=.16, head=10, eyes=.2, state='crouch'), 'out')] + [(.3 + i * .07, t(x=3 * (-1) ** i, sq=.12 - .02 * i, head=8, eyes=.2, state='crouch'), 'line') for i in range(6)] + [(.8, t(sq=-.16, air=14, head=-22, jaw=34, tail=20, state='air'), 'back'), (1.1, s, 'soft')]
    hurt = t(x=-14, sq=-.08, lean=-16, head=-14, tail=20, eyes=.2, jaw=16)
    m['Hit'] = .4, 0, [(0, s, 'soft'), (.06, hurt, 'out'), (.4, s, 'back')]
    flat = dict(turn=0, sq=.22, lean=-6, head=20, tail=10, eyes=.1, state='lie')
    m['Down'] = .8, 0, [(0, hurt, 'out'), (.2, t(x=-30, air=40, lean=-50, eyes=.1, state='air'), 'out'), (.42, t(x=-40, **{**flat, 'sq': .32}), 'in'), (.52, t(x=-42, air=8, **{**flat, 'sq': .1}), 'out'), (.64, t(x=-44, **flat), 'in'), (.8, t(x=-44, **flat), 'soft')]
    m['Rise'] = .6, 0, [(0, t(x=-44, **flat), 'soft'), (.25, t(x=-30, sq=.2, eyes=.4, state='crouch'), 'soft'), (.42, t(x=-6, sq=-.1, air=8), 'out'), (.6, s, 'back')]
    m['Die'] = 1.2, 0, [(0, hurt, 'out'), (.25, t(air=20, lean=-20, head=-20, eyes=.2, state='air'), 'out'), (.5, t(**{**flat, 'sq': .34}), 'in'), (.62, t(**{**flat, 'sq': .2}), 'out'), (.9, t(**flat), 'soft'), (1.2, t(**{**flat, 'sq': .42, 'alpha': .0}), 'in')]
    m['Ghost'] = 2, 1, [(0, t(air=14, state='air'), 'soft'), (1, t(air=26, tail=14, state='air', p=.5), 'soft'), (2, t(air=14, state='air'), 'soft')]
    m['Revive'] = .9, 0, [(0, t(air=14, alpha=.5, state='air'), 'soft'), (.4, t(air=40, sq=-.12, alpha=.8, head=-16, state='air'), 'out'), (.6, t(sq=.24, state='crouch'), 'in'), (.9, s, 'back')]
    m['Join'] = .8, 0, [(0, t(sq=.6, alpha=0, state='crouch'), 'line'), (.25, t(sq=-.22, air=34, head=-16, state='air'), 'out'), (.42, t(sq=.24, state='crouch'), 'in'), (.58, t(sq=-.06, head=-10, jaw=30), 'out'), (.8, s, 'soft')]
    m['Leave'] = .6, 0, [(0, s, 'soft'), (.2, t(sq=.24, state='crouch'), 'out'), (.6, t(sq=-.3, air=150, alpha=0, state='air'), 'in')]
    hop = lambda h: t(air=h, sq=-.1, head=-12, jaw=20, tail=20, state='air')
    dip = t(sq=.18, tail=-10, state='crouch')
    m['Greeting'] = 1.1, 0, [(0, s, 'soft'), (.15, dip, 'out'), (.32, hop(26), 'out'), (.48, dip, 'in'), (.66, hop(26), 'out'), (.82, dip, 'in'), (1.1, s, 'back')]
    m['Flourish'] = 1.1, 0, [(0, s, 'soft'), (.2, dip, 'out'), (.65, t(air=50, lean=360, state='air'), 'soft'), (.8, t(sq=.2, lean=360, state='crouch'), 'in'), (1.1, {**t(), 'Body': (360, 0, 0, 1, 1, 1), 'Head': (0, 0, 0, 1, 1, 1)}, 'back')]
    m['Flourish'] = (*m['Flourish'][:2], [(a, {**pose, 'Head': (0, 0, 0, 1, 1, 1)}, e) for a, pose, e in m['Flourish'][2]])
    m['AtkB1'] = (*m['AtkB1'][:2], [(a, {**pose, 'Head': (0, 0, 0, 1, 1, 1)}, e) for a, pose, e in m['AtkB1'][2]])
    m['Cheer'] = 1.3, 0, [(0, s, 'soft'), (.14, dip, 'out'), (.34, hop(44), 'out'), (.52, dip, 'in'), (.72, hop(52), 'out'), (.92, dip, 'in'), (1.06, hop(12), 'out'), (1.3, s, 'soft')]
    m['Laugh'] = 1.3, 0, [(0, s, 'soft')] + [(.14 + i * .1, t(sq=.1 if i % 2 else -.06, head=-14 + 8 * (i % 2), jaw=26 - 16 * (i % 2), eyes=.2), 'soft') for i in range(10)] + [(1.3, s, 'soft')]
    m['Rest'] = 2.4, 0, [(0, s, 'soft'), (.5, t(sq=.2, head=14, eyes=.1, state='crouch'), 'soft'), (1.1, t(sq=.15, head=11, eyes=.1, state='crouch'), 'soft'), (1.7, t(sq=.2, head=14, eyes=.1, state='crouch'), 'soft'), (2.1, t(sq=-.05, head=-12), 'out'), (2.4, s, 'soft')]
    # A familiar celebrates a level in eleven ways, which the game counts.
    poses = {name: ['WinPose%s' % (pose or '') for pose in range(first, 11, 3)] for first, name in enumerate(('Cheer', 'Greeting', 'Flourish'))}
    return {' '.join([name, *poses.get(name, ())]): motion for name, motion in m.items()}


def flap(length, beat=.36):
    """Wings beat all the time, whatever the body does."""
    n = max(2, 2 * round(length / beat))
    turns = lambda up, down: [(i * length / n, (down if i % 2 else up, 0, 0, 1, .82 if i % 2 else 1, 1), 'soft') for i in range(n + 1)]
    return {'WingNear': turns(16, -62), 'WingFar': turns(46, -30)}


def drop(): return {'Stand': (1.8, 1, [(0, {'Body': REST}, 'soft'), (.9, {'Body': (0, 0, -10, 1, 1, 1)}, 'soft'), (1.8, {'Body': REST}, 'soft')])}


def keys(*rows): return [(t, {'Body': tuple(offset)}, 'soft') for t, *offset in rows]


def bird():
    """It waits, pecks twice and looks round."""
    turns = (0, 0, 1), (2, 0, 1), (2.15, 40, 1), (2.3, 8, 1), (2.45, 40, 1), (2.7, 0, 1), (4, 0, 1), (4.08, 0, -1), (5.9, 0, -1), (6, 0, 1)
    return {'Stand': (6, 1, keys(*((t, turn, 0, 0, sx, 1, 1) for t, turn, sx in turns)))}


def butterfly():
    """A figure of eight, with beating wings."""
    return {'Stand': (6, 1, keys(*((i / 10, 0, 130 * sin(i * pi / 30), 40 * sin(i * pi / 15) - 130, .3 if i % 2 else 1, 1, 1) for i in range(61))))}


def box():
    """It shakes when it is hit and falls to pieces in the end."""
    shake = [(t, {'Body': (turn, 0, 0, 1, 1, 1)}, 'soft') for t, turn in ((0, 0), (.06, -7), (.14, 5), (.22, -2), (.3, 0))]
    return {'Stand': (1, 1, [(0, {'Body': REST}, 'soft')]), 'Hit': (.3, 0, shake),
        'Die': (.4, 0, [(0, {'Body': REST}, 'soft'), (.4, {'Body': (0, 0, 0, 1.3, .3, 0)}, 'in')])}


def write(name, motions, always=None, folder='../Scene/figures/motions'):
    root = xml.Element('motions', name=name)
    for motion, (length, loop, keys, *speed) in motions.items():
        e = xml.SubElement(root, 'motion', name=motion, length=words(length), loop=str(loop))
        if speed: e.set('speed', words(speed[0]))
        parts = sorted({p for _, pose, _ in keys for p in pose}, key=lambda p: (p != 'Root', p))
        rows = {part: [(t, pose.get(part, REST), ease) for t, pose, ease in keys] for part in parts}
        for part, row in {**rows, **(always(length) if always else {})}.items():
            if part in LATE and not loop: row = [(t if i in (0, len(row) - 1) else min(t + LATE[part], (t + row[i + 1][0]) / 2 + .02), v, q) for i, (t, v, q) in enumerate(row)]
            if all(v == row[0][1] for _, v, _ in row): row = row[:1] if row[0][1] != REST else []
            if part == 'Eyes' and loop and motion == 'Stand': row = [(0, REST, 'line'), (length * .7, REST, 'line'), (length * .7 + .06, (0, 0, 0, 1, .1, 1), 'soft'), (length * .7 + .16, REST, 'soft')]
            if not row: continue
            track = xml.SubElement(e, 'track', part=part)
            for t, v, ease in row:
                k = xml.SubElement(track, 'key', t=words(t))
                for n, a, r in zip(NAMES, v, REST):
                    if abs(a - r) > .004: k.set(n, words(a))
                if ease != 'soft': k.set('ease', ease)
    save_xml(root, '%s/%s.xml' % (folder, name))
    print('%-10s %d motions' % (name, len(motions)))


if __name__ == '__main__':
    write('humanoid', people())
    write('archer', archer())
    write('slime', beast(slime_limbs, .62, 30, 90))
    write('crawler', beast(crawler_limbs, .36, 5, 110, 360, 8))
    write('hound', beast(hound_limbs, .46, 14, 210, 0, 26))
    write('flyer', beast(lambda state, p: {}, .49, 8, 140, 360, 0, 96), flap)
    write('colossus', titan())
    write('drop', drop())
    write('box', box())
    write('bird', bird())
    write('butterfly', butterfly())
