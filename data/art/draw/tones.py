"""The instruments: wood, brass, lantern glass, strings, air. Each makes a list of samples."""
import random
from functools import cache
from math import cos, pi, sin
from operator import add

RATE = 32000
STEPS = dict(C=0, D=2, E=4, F=5, G=7, A=9, B=11)


def hertz(note): return 440 * 2 ** ((STEPS[note[0]] + note.count('#') - note.count('b') - 9) / 12 + int(note[-1]) - 4)


def ring(hz, *parts):
    """Something struck. Parts are (times the tone, loudness, seconds until it is gone)."""
    out = [0.] * int(RATE * max(seconds for _, _, seconds in parts))
    for times, loud, seconds in parts:
        turn, fall, n = 2 * pi * hz * times / RATE, 10 ** (-3 / (seconds * RATE)), int(seconds * RATE)
        if turn > 2.5: continue
        last, now, a, b = 0, loud * fall * sin(turn), 2 * fall * cos(turn), fall * fall
        for i in range(1, n):
            out[i] += now
            last, now = now, a * now - b * last
    return out


def sing(hz, seconds, parts=(1, .35, .15, .06), swell=.09, fade=.3, shake=.003, slide=1):
    """Something blown or hummed for as long as wanted. Parts are the loudness of its harmonics."""
    n, rise, fall, at, out = int((seconds + fade) * RATE), swell * RATE, fade * RATE, 0, []
    for i in range(n):
        sway = shake * min(1, i / RATE) * sin(i * 33 / RATE)
        at += 2 * pi * hz / RATE * (1 + sway) * slide ** (i / n)
        t = min(1, i / rise, (n - i) / fall)
        out.append(t * t * (3 - 2 * t) * sum(loud * sin(k * at) for k, loud in enumerate(parts, 1)))
    return out


def air(seconds, hz, to=None, narrow=.6, peak=.2, seed=1):
    """Noise around a pitch that moves to another; it is loudest at `peak` of its time."""
    dice, low, band, n, out = random.Random(seed), 0, 0, int(seconds * RATE), []
    for i in range(n):
        t = i / n
        f = 2 * sin(pi * hz * ((to or hz) / hz) ** t / RATE)
        low += f * band
        band += f * (dice.uniform(-1, 1) - low - narrow * band)
        out.append(band * (t / peak if t < peak else (1 - t) / (1 - peak)) ** 2)
    return out


@cache
def glass(note, beats=1): return ring(hertz(note), (1, 1, 2.4), (2.005, .3, 1.4), (3.01, .08, .8), (3.98, .2, .6), (6.7, .07, .15))
@cache
def wood(note, beats=1): return ring(hertz(note), (1, 1, .32), (3.93, .22, .09), (9.2, .05, .04))
@cache
def brass(note, beats=1): return ring(hertz(note), (.5, .25, 1.6), (1, 1, 1.5), (2.003, .4, .8), (2.99, .2, .5), (4.2, .08, .25))
@cache
def harp(note, beats=1): return ring(hertz(note), *((k, k ** -1.2, 2.6 * k ** -.7) for k in range(1, 12)))
@cache
def bass(note, beats=1): return ring(hertz(note), (1, 1, 2.2), (2, .5, 1.4), (3, .25, .9), (4, .12, .6), (5, .06, .4))
@cache
def flute(note, beats=1): return sing(hertz(note), beats * .94)
@cache
def reed(note, beats=1): return sing(hertz(note), beats * .9, (1, .5, .4, .2, .12, .06), .05, .12)
@cache
def hum(note, beats=1): return sing(hertz(note), beats, (1, .45, .25, .12, .07, .04), .16, .35, .005)
@cache
def drum(note='A2', beats=1): return list(map(add, ring(hertz(note), (1, 1, .5), (1.59, .45, .25), (2.14, .25, .16), (2.65, .1, .1)), air(.5, 700, 200, 1, .01)))
@cache
def block(note='A5', beats=1): return ring(hertz(note), (1, 1, .09), (1.47, .5, .06), (2.6, .2, .03))


class Mix:
    """One channel for things that have a place in the world, two for music. In a loop, what rings on past the end sounds at its start."""

    def __init__(self, seconds, loop=False, channels=1):
        self.n, self.loop = round(seconds * RATE), loop
        self.channels = [[0.] * self.n for _ in range(channels)]

    def add(self, at, sound, loud=1., side=0.):
        start = round(at * RATE)
        for channel, share in zip(self.channels, (loud * (1 - side), loud * (1 + side))):
            for part in range(0, len(sound), self.n):
                for i, v in enumerate(sound[part:part + self.n], start):
                    if i < self.n: channel[i] += v * share
                    elif self.loop: channel[i - self.n] += v * share
        return self

    def play(self, at, instrument, notes, step, loud=1., side=0.):
        """Notes of a tune: "A4 C5/2 -": the number behind the stroke counts steps, a dash is a rest."""
        for word in notes.split():
            note, _, steps = word.partition('/')
            steps = float(steps or 1)
            if note[0] != '-': self.add(at, instrument(note, round(steps * step, 3)), loud, side)
            at += steps * step
        return self
