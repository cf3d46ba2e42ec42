"""The music and every sound of the game, into Sounds/; names behind it make only these. Needs Debian's sox and vorbis-tools."""
import subprocess
import sys
from array import array
from concurrent.futures import ProcessPoolExecutor
from itertools import chain
from pathlib import Path
from random import Random

from tones import RATE, Mix, air, bass, block, brass, drum, flute, glass, harp, hertz, hum, reed, ring, sing, wood

OUT = Path('../Sounds')


def song(tempo, bar, chords, *voices, figure='0 2 3 4 3 2', beat='', pad=.1):
    """Chords are the notes of each bar from the lowest, the figure picks among them in half beats. Voices are (instrument, tune, loudness, side)."""
    step, chords = 60 / tempo, [chord.split() for chord in chords.split('|')]
    mix = Mix(len(chords) * bar * step, True, 2)
    hits = {'o': (drum, 'E2', .3, 0), 'x': (drum, 'A2', .15, 0), '-': (block, 'A5', .04, .3)}
    for number, chord in enumerate(chords):
        at = number * bar * step
        mix.play(at, bass, chord[0], step, .3)
        for i, note in enumerate(chord[1:4]): mix.play(at, hum, '%s/%d' % (note, bar), step, pad, (i - 1) * .5)
        for i, pick in enumerate(figure.split()):
            if pick != '-': mix.play(at + i * step / 2, harp, chord[int(pick)], step, .13 + .05 * (i == 0), .35 * (-1) ** i)
        for i, hit in enumerate(beat):
            if hit in hits: mix.play(at + i * step / 2, *hits[hit][:2], step, *hits[hit][2:])
    for instrument, tune, loud, side in voices: mix.play(0, instrument, tune, step, loud, side)
    return mix


THEME = '''A4/2 C5 F5/2 E5 D5/2 C5 G4/3 A4/2 C5 D5/1.5 F5/.5 G5 F5 D5 Bb4 C5/3
    F5/2 G5 A5/2 E5 G5 F5 D5 C5/3 Bb4/2 D5 C5/1.5 A4/.5 F4 G4/2 A4 Bb4 G4/2'''
LOADING = 'D5/2 A4/2 F5 E5 D5/2 D5/2 F5/2 E5 D5 C5/2 D5/2 A4/2 C5 D5 F5/2 G5 F5 D5/2 E5/2 -/2'
QUAY = '''D5 B4 G4 E5/2 D5 C5 E5 G5 A5 F#5 D5 D5 B4 G4 E5/2 D5 C5 B4 A4 D5/3
    E5/2 G5 D5/2 G5 C5 D5 E5 D5/3 E5 G5 E5 D5/2 F#5 G5/3 A4/2 C5'''
STEPS = 'A4 D5 E5 F#5 G5/2 E5/2 D5 B4 D5 G5 F#5/3 E5 D5 E5 F#5 A5 G5/2 E5 C5 B4 D5/2 B4 E5/2 C#5/2'
KILN = 'A4/2 C5/2 B4/2 E4/2 A4/2 C5/2 E5/4 F5/2 D5/2 A4/4 G#4/2 B4/2 B4 G#4 E4/2'
HUSHWOOD = 'B4/2 F#5/2 E5/3 B4 D5/2 G5/2 E5/4 B4/2 E5/2 F#5/4'
VAULT = '''D5/1.5 C5/.5 Bb4 G4 A4 Bb4 D5/2 G5/1.5 F5/.5 Eb5 Bb4 C5 A4 F4/2
    D5/1.5 C5/.5 Bb4 D5 Eb5/2 C5 G4 Bb4 G4 Eb5/2 D5 C5 A4 F#4'''
DEPTHS = 'A4/2 F5/2 D5/4 Bb4/2 G5/2 E5/3 D5 F5/2 A5/2 C#5/4'
TIDERING = '''D5/1.5 E5/.5 F5 D5 A5/2 F5/2 F5/1.5 G5/.5 F5 D5 E5/2 C5/2 D5/1.5 E5/.5 F5 D5 A5/2 F5/2
    A5 G5 F5 C5 G5/2 E5/2 F5 D5 Bb4 D5 G5 E5 C5 E5 F5 E5 D5/2 C#5/2 E5/2'''

SONGS = {
    'theme': lambda: song(72, 3, '''F2 C3 A3 C4 F4|D3 A3 C4 F4 A4|Bb2 F3 A3 D4 F4|C3 G3 C4 E4 G4|A2 F3 A3 C4 F4|Bb2 F3 Bb3 D4 F4|G2 F3 Bb3 D4 G4|C3 G3 C4 F4 G4
        |D3 A3 D4 F4 A4|A2 E3 C4 E4 A4|Bb2 F3 A3 D4 F4|A2 F3 C4 F4 A4|G2 D3 Bb3 F4 G4|C3 F3 A3 C4 F4|C3 G3 Bb3 D4 F4|C3 G3 Bb3 E4 G4''',
        (glass, THEME, .3, .15), (hum, THEME, .13, -.1)),
    'loading': lambda: song(96, 4, 'D3 A3 D4 F4 A4|D3 A3 D4 F4 A4|Bb2 F3 Bb3 D4 F4|C3 G3 C4 E4 G4|D3 A3 D4 F4 A4|F2 C3 A3 C4 F4|G2 D3 Bb3 D4 G4|A2 E3 A3 C#4 E4',
        (wood, LOADING, .3, .2), (flute, LOADING, .12, -.2), figure='0 2 3 4 - 2 3 4', beat='o..x..x.', pad=.07),
    'quay': lambda: song(120, 3, '''G2 D3 G3 B3 D4|E3 B3 E4 G4 B4|C3 G3 C4 E4 G4|D3 A3 D4 F#4 A4|G2 D3 G3 B3 D4|E3 B3 E4 G4 B4|A2 E3 A3 C4 E4|D3 A3 D4 F#4 A4
        |C3 G3 C4 E4 G4|B2 D3 G3 B3 D4|A2 E3 A3 C4 E4|G2 D3 G3 B3 D4|C3 G3 C4 E4 G4|D3 A3 D4 F#4 A4|G2 D3 G3 B3 D4|D3 A3 C4 F#4 A4''',
        (reed, QUAY, .1, .2), (harp, QUAY, .2, -.2), figure='0 - 3 4 3 4', beat='..-.-.', pad=.05),
    'steps': lambda: song(80, 4, 'D3 A3 D4 F#4 A4|C3 G3 C4 E4 G4|G2 D3 G3 B3 D4|D3 A3 D4 F#4 A4|D3 A3 D4 F#4 A4|C3 G3 C4 E4 G4|G2 D3 G3 B3 D4|A2 E3 A3 C#4 E4',
        (flute, STEPS, .2, .15), (harp, STEPS, .12, -.1), figure='0 2 3 2 4 3 2 3', beat='o.-.x.-.', pad=.06),
    'kiln': lambda: song(80, 4, 'A2 E3 A3 C4 E4|A2 E3 A3 B3 E4|F2 C3 A3 C4 E4|F2 C3 A3 C4 E4|D3 A3 D4 F4 A4|D3 A3 D4 F4 A4|E2 B2 E3 G#3 B3|E2 B2 E3 G#3 D4',
        (brass, KILN, .12, .2), (hum, KILN, .12, -.2), figure='0 - - 2 - - 3 -', beat='o..o....', pad=.12),
    'hushwood': lambda: song(60, 4, 'E3 B3 E4 G4 B4|C3 G3 B3 E4 G4|B2 G3 B3 D4 G4|A2 E3 B3 C4 E4|C3 G3 B3 E4 G4|B2 F#3 B3 E4 F#4',
        (glass, HUSHWOOD, .25, .2), figure='0 - 2 - 4 - 3 -', pad=.12),
    'vault': lambda: song(88, 4, 'G2 D3 G3 Bb3 D4|G2 D3 G3 Bb3 D4|Eb3 Bb3 Eb4 G4 Bb4|F2 C3 A3 C4 F4|G2 D3 G3 Bb3 D4|C3 G3 C4 Eb4 G4|Eb3 Bb3 Eb4 G4 Bb4|D3 A3 C4 F#4 A4',
        (wood, VAULT, .26, .2), (reed, VAULT, .05, -.2), figure='0 - 2 3 - 2 4 -', beat='o..-x..-', pad=.08),
    'depths': lambda: song(56, 4, 'D3 A3 D4 F4 A4|Bb2 F3 Bb3 D4 F4|G2 D3 Bb3 D4 G4|E3 Bb3 D4 E4 G4|D3 A3 C4 F4 A4|A2 E3 G3 C#4 E4',
        (glass, DEPTHS, .22, .2), (brass, DEPTHS, .06, -.2), figure='0 - - 2 - 4 3 -', beat='o.......', pad=.13),
    'tidering': lambda: song(120, 4, '''D3 A3 D4 F4 A4|D3 A3 D4 F4 A4|Bb2 F3 Bb3 D4 F4|C3 G3 C4 E4 G4|D3 A3 D4 F4 A4|D3 A3 D4 F4 A4
        |F2 C3 A3 C4 F4|C3 G3 C4 E4 G4|Bb2 F3 Bb3 D4 F4|C3 G3 C4 E4 G4|D3 A3 D4 F4 A4|A2 E3 A3 C#4 E4''',
        (reed, TIDERING, .11, .15), (harp, TIDERING, .25, -.15), figure='0 2 0 3 0 2 4 3', beat='o.xxo-x-', pad=.05),
}


def scatter(mix, count, make, seed=1):
    """The same kind of sound at random times, make(dice) one of them."""
    dice = Random(seed)
    for _ in range(count): mix.add(dice.uniform(0, mix.n / RATE * (1 if mix.loop else .6)), make(dice), dice.uniform(.3, 1))
    return mix


def coin(dice): return brass(dice.choice(('B5', 'E6', 'F#6')))
def spark(dice): return air(dice.uniform(.01, .05), dice.uniform(900, 3000), 600, .9, .05, dice.random())
def bubble(dice): return sing(dice.uniform(200, 500), .05, (1,), .01, .04, 0, 1.7)
def fire(mix): return scatter(mix.add(0, air(12, 160, 160, .8, .5), 2), 45, spark)
def step(pitch=1): return ring(95 * pitch, (1, 1, .1), (1.7, .4, .05))


# What a foot sounds like on each floor, with the number of the step.
FLOORS = {
    'run': lambda i: [(step(1 + i / 10), 1), (air(.07, 900, 350, .9, .1, i), .5)],
    'run-grass': lambda i: [(step(.7 + i / 15), .35), (air(.13, 2600, 1400, .8, .3, i), .5)],
    'run-sand': lambda i: [(step(.6), .25), (air(.16, 1300, 500, .9, .25, i), .8)],
    'run-wood': lambda i: [(ring(230 + 20 * i, (1, 1, .1), (2.7, .5, .06), (5.1, .2, .03)), 1), (air(.04, 1500, 700, .9, .1, i), .3)],
    'run-water': lambda i: [(air(.2, 900, 2200, .8, .25, i), .7), (sing(300 + 40 * i, .05, (1,), .01, .05, 0, 1.8), .25)],
}


def steps(floor, at, mix):
    for i, moment in enumerate(at, 1):
        for sound, loud in FLOORS[floor](i): mix.add(moment, sound, loud)
    return mix


VOWELS = dict(a=(750, 1200), e=(450, 1900), i=(320, 2200), o=(480, 850), u=(330, 720))


def say(*syllables):
    """Nobody's language: (time, note, vowel, seconds, how far the pitch slides)."""
    mix = Mix(syllables[-1][0] + syllables[-1][3] + .2)
    for at, note, vowel, seconds, slide in syllables:
        parts = [sum(loud / (1 + ((k * hertz(note) - peak) / 110) ** 2) for peak, loud in zip(VOWELS[vowel], (1, .35))) + .1 / k for k in range(1, 12)]
        mix.add(at, sing(hertz(note), seconds, parts, .04, .1, .006, slide))
    return mix


# With the loudness of the highest peak in dB.
SOUNDS = {
    'click': (-11, lambda: Mix(.2).play(0, wood, 'D5 A5', .018, .5)),
    'over': (-20, lambda: Mix(.12).play(0, wood, 'A5', 1)),
    'knock': (-14, lambda: Mix(.4).play(0, wood, 'D4 D4 A4', .09)),
    'up': (-18, lambda: Mix(.6).play(0, glass, 'D5 A5', .07)),
    'down': (-18, lambda: Mix(.6).play(0, glass, 'A5 D5', .07)),
    'message': (-18, lambda: Mix(.7).play(0, glass, 'E5', 1).play(0, wood, 'E4', 1, .5)),
    'notice': (-16, lambda: Mix(1.2).play(0, glass, 'C5 F5 A5', .1).play(0, brass, 'F4', 1, .3)),
    'ping': (-19, lambda: Mix(.8).play(0, glass, 'A5 A5', .16)),
    'coins': (-18, lambda: scatter(Mix(.6), 5, coin)),
    'lock': (-13, lambda: Mix(.6).play(0, block, 'A4 D5 - A4 - F5', .06).play(.36, brass, 'D5', 1, .3)),
    'arrow': (-20, lambda: Mix(.7).play(0, flute, 'A4/.8 D5/1.6', .12)),
    'rebirth': (-14, lambda: Mix(2).play(0, brass, 'F4', 1).play(0, brass, 'C5', 1, .6).play(.1, hum, 'A4', 1, .4)),
    'countdown': (-18, lambda: Mix(10).play(0, wood, 'A4 D4 ' * 5, 1)),
    'gauge': (-22, lambda: Mix(2, True).play(0, hum, 'F4 A4 C5 A4', .5).play(0, glass, 'F5 C5 A5 C5', .5, .3)),
    'drop': (-18, lambda: Mix(.4).add(0, sing(420, .07, (1, .2), .01, .05, 0, 1.9)).add(.12, sing(560, .05, (1, .2), .01, .05, 0, 1.8), .5)),
    'anvil': (-12, lambda: Mix(1).play(0, brass, 'F4 - F4', .14).play(0, block, 'C5 - C5', .14)),
    'success': (-14, lambda: Mix(1.6).play(0, glass, 'F4 A4 C5 F5 A5', .09)),
    'failed': (-16, lambda: Mix(1.2).play(0, hum, 'Ab4/.9 F4/1.6', .22).play(0, wood, 'Ab4 F4', .22)),
    'complete': (-18, lambda: Mix(1.4).play(0, brass, 'C4', 1)),
    'shatter': (-14, lambda: scatter(Mix(.9).add(0, drum()), 12, lambda dice: glass(dice.choice(('G5', 'Bb5', 'Eb6'))))),
    'thud': (-10, lambda: Mix(.5).add(0, drum('D2')).play(0, wood, 'D3', 1, .5)),
    'pour': (-18, lambda: scatter(Mix(1.2).add(0, air(1.1, 1200, 500), .6), 9, bubble)),
    'page': (-17, lambda: Mix(.4).add(0, air(.16, 1700, 1000, .9, .6)).add(.14, air(.2, 1200, 1900, .9, .2, 2), .7)),
    'accept': (-16, lambda: Mix(1).play(0, harp, 'F4 C5 F5', .1).play(.2, glass, 'F5', 1, .4)),
    'fanfare': (-14, lambda: Mix(2.2).play(0, reed, 'C5/.8 C5/.8 F5/1.6 A5/4', .16, .3).play(0, harp, 'C4 C4 F4/2 A4', .16).play(.64, brass, 'F4', 1, .4)),
    'combo': (-16, lambda: Mix(.7).play(0, glass, 'F4 C5', .05).play(0, wood, 'F4 C5', .05)),
    'metal': (-15, lambda: Mix(.6).add(0, air(.2, 1800, 3200, .5, .7), .6).play(.14, brass, 'G5', 1, .5)),
    'cloth': (-14, lambda: Mix(.3).add(0, air(.14, 900, 1600, .9, .4)).add(.1, air(.16, 1400, 700, .9, .3, 2))),
    'jewel': (-20, lambda: Mix(.7).play(0, glass, 'A5 E6', .05)),

    'slash': (-10, lambda: Mix(.25).add(0, air(.22, 700, 2600, .7, .4))),
    'hit': (-6, lambda: Mix(.3).add(0, drum('C3')).add(0, air(.09, 1500, 400, .8, .05))),
    'critical': (-5, lambda: Mix(.7).add(0, drum('F2')).add(0, air(.16, 1800, 300, .8, .05)).play(.01, brass, 'F4', 1, .25)),
    'heal': (-16, lambda: Mix(1.3).play(0, glass, 'C5 E5 G5 C6', .08).play(0, hum, 'C5/3', .2, .3)),
    'levelup': (-12, lambda: Mix(2.2).play(0, glass, 'A4/2 C5 F5/5', .14).play(0, harp, 'F4 A4 C5 F5 A5', .08).play(.42, brass, 'F4', 1, .4)),
    'cast': (-16, lambda: Mix(.8).add(0, air(.7, 400, 1500, .5, .7), .5).play(0, glass, 'D5 A5 D5 A5', .1, .5)),
    'shot': (-10, lambda: Mix(.25).add(0, air(.2, 2400, 900, .7, .1)).play(0, wood, 'G3', 1, .6)),
    'bolt': (-13, lambda: Mix(.35).add(0, sing(900, .15, (1, .3), .01, .12, .02, .4), .6).add(0, air(.25, 1800, 600, .6, .1))),
    'explosion': (-5, lambda: Mix(1.1).add(0, drum('D2')).add(0, air(1, 500, 80, .9, .02), 2)),
    'appears': (-18, lambda: Mix(.8).add(0, sing(180, .5, (1, .4, .1), .3, .15, .01, 1.8)).add(0, air(.6, 300, 1200, .6, .8), .5)),
    'dies': (-18, lambda: Mix(.8).add(0, sing(300, .4, (1, .4, .1), .03, .3, .01, .45)).add(.05, air(.6, 1000, 250, .8, .2), .7)),
    'taken': (-18, lambda: Mix(.5).play(0, brass, 'B5 E6', .06)),
    'dust': (-15, lambda: Mix(.3).add(0, air(.26, 700, 250, .9, .1))),
    'stun': (-18, lambda: Mix(.6).play(0, wood, 'F5 E5 F5 E5', .09)),
    'freeze': (-16, lambda: scatter(Mix(1).add(0, air(.7, 2600, 1200, .4, .1), .3), 10, lambda dice: glass(dice.choice(('A5', 'C6', 'E6'))), 3)),
    'poison': (-18, lambda: scatter(Mix(.8), 8, bubble)),

    **{floor: (-14 if floor in ('run', 'run-wood') else -18, lambda floor=floor: steps(floor, (0, .26), Mix(.52, True))) for floor in FLOORS},
    **{floor.replace('run', 'dash'): (-13, lambda floor=floor: steps(floor, (.05, .22, .39), Mix(.6).add(0, air(.4, 400, 1300, .7, .3)))) for floor in FLOORS},
    'paws': (-22, lambda: Mix(.46, True).add(0, air(.05, 700, 300, .9, .1)).add(.07, air(.05, 600, 300, .9, .1, 2), .7).add(.23, air(.05, 700, 300, .9, .1, 3)).add(.31, air(.05, 650, 300, .9, .1, 4), .8)),
    'hop': (-22, lambda: Mix(.62, True).add(0, sing(190, .07, (1, .4, .1), .01, .08, 0, 1.7)).add(.02, air(.12, 500, 250, .9, .1), .6)),
    'wings': (-24, lambda: Mix(.36, True).add(0, air(.16, 500, 250, .7, .4)).add(.18, air(.16, 450, 230, .7, .4, 2), .7)),
    'stomp': (-8, lambda: Mix(.9, True).add(0, drum('D2')).add(0, air(.2, 500, 150, .9, .05), .6).add(.45, drum('C2'), .9)),
    'heart': (-8, lambda: Mix(1, True).add(0, ring(70, (1, 1, .25), (2, .5, .14), (3, .2, .08))).add(.28, ring(62, (1, 1, .25), (2, .5, .12), (3, .2, .07)), .7)),

    'smithy': (-18, lambda: fire(Mix(6, True)).play(1, brass, 'G4 G4 -/3 G4 - G4 G4', .7, 1)),
    'cauldron': (-20, lambda: scatter(Mix(6, True).add(0, air(12, 220, 220, .9, .5), 1.5), 30, bubble)),
    'chimes': (-20, lambda: scatter(Mix(8, True), 14, lambda dice: glass(dice.choice(('F5', 'G5', 'A5', 'C6'))))),
    'clock': (-20, lambda: scatter(Mix(8, True), 3, coin).play(0, wood, 'A4 E4 ' * 8, .5)),
    'campfire': (-18, lambda: fire(Mix(6, True))),
    'sea': (-24, lambda: Mix(10, True).add(0, air(7, 300, 900, .9, .35)).add(4.6, air(7.5, 260, 750, .9, .4, 2))),
    'wind': (-26, lambda: Mix(10, True).add(0, air(9, 300, 520, .3, .5)).add(5, air(9, 480, 280, .3, .5, 2))),
    'furnace': (-21, lambda: scatter(Mix(8, True).add(0, air(16, 80, 80, .7, .5), 4), 25, spark)),
    'drips': (-25, lambda: scatter(Mix(9, True), 9, lambda dice: sing(dice.uniform(700, 1200), .05, (1, .2), .005, .05, 0, 1.6))),
    'crickets': (-30, lambda: scatter(Mix(6, True), 16, lambda dice: Mix(.4).play(0, glass, 'C7 C7 C7', .05).channels[0])),
    'gull': (-24, lambda: Mix(1.2).add(0, sing(1150, .22, (1, .6, .3), .04, .12, .02, .72)).add(.42, sing(1080, .12, (1, .6, .3), .03, .1, .02, .78), .7)),
    'bird': (-26, lambda: scatter(Mix(1.2), 6, lambda dice: sing(dice.uniform(2000, 2800), .04, (1,), .01, .04, 0, 1.35))),
    'owl': (-22, lambda: Mix(1.6).add(0, sing(390, .15, (1, .1), .06, .15, 0, .95)).add(.55, sing(380, .45, (1, .1), .1, .3, .01, .9))),

    'hello': (-17, lambda: say((0, 'E4', 'e', .09, 1.1), (.15, 'A4', 'o', .25, .85))),
    'thanks': (-16, lambda: say((0, 'A4', 'a', .14, .95), (.2, 'F4', 'u', .1, 1), (.34, 'C4', 'o', .22, .95))),
    'help': (-16, lambda: say((0, 'A4', 'i', .1, 1.1), (.16, 'C5', 'a', .3, 1.12))),
    'go': (-15, lambda: say((0, 'D4', 'u', .06, 1.2), (.1, 'A4', 'a', .22, 1.05))),
    'wait': (-16, lambda: say((0, 'F4', 'o', .2, .9), (.3, 'D4', 'o', .25, .9))),
    'well': (-16, lambda: say((0, 'F4', 'i', .08, 1.1), (.13, 'A4', 'a', .1, 1.1), (.28, 'C5', 'e', .28, 1.05))),
}


def sox(samples, width, kind, *effects):
    form = ['-r', str(RATE), '-c', str(width)]
    return subprocess.run(['sox', '-D', '-t', 'f32', *form, '-', '-t', kind, *form, '-', *effects], input=samples.tobytes(), stdout=subprocess.PIPE, check=True).stdout


def make(name):
    loud, mix, room = (-10, SONGS[name](), ('highpass', '35', 'reverb', '45', '60', '80')) if name in SONGS else (SOUNDS[name][0], SOUNDS[name][1](), ('lowpass', '6000'))
    width, most = len(mix.channels), max(max(map(abs, channel)) for channel in mix.channels)
    samples = array('f', (v / most / 4 for v in chain.from_iterable(zip(*mix.channels))))
    if mix.loop:
        # Heard twice, and only the second time kept: so echoes go round. It begins where it is stillest, shortly before the first beat.
        samples = array('f', sox(samples, width, 'f32', 'repeat', '1', *room, 'trim', '%ds' % mix.n, '%ds' % mix.n))
        start = min(range(mix.n - RATE // 10, mix.n), key=lambda i: sum(map(abs, samples[width * i - width:width * i + width]))) * width
        samples, effects = samples[start:] + samples[:start], ()
    else: effects = *room, 'reverse', 'fade', 'h', str(min(mix.n / RATE / 2, .4)), 'reverse', 'pad', '.012'
    subprocess.run(['oggenc', '-Q', '-s', '1', '-r', '-C', str(width), '-R', str(RATE), '-q', '0', '-o', OUT / (name + '.ogg'), '-'],
        input=sox(samples, width, 's16', *effects, 'gain', '-n', str(loud)), check=True)


if __name__ == '__main__':
    OUT.mkdir(exist_ok=True)
    with ProcessPoolExecutor(4) as pool: list(pool.map(make, sys.argv[1:] or [*SONGS, *SOUNDS]))
    print('%d sounds, %d KB' % (len(SONGS) + len(SOUNDS), sum(file.stat().st_size for file in OUT.glob('*.ogg')) / 1000))
