"""Compares what the drivers played with what card_player wrote: every frame once and in order, else only silence."""
import array
import pathlib
import sys

IDLE = 0x69696969
out = pathlib.Path(sys.argv[1])


def find_fault(frames, count, silence):
    expected = 1
    for position, frame in enumerate(frames):
        if frame == expected:
            expected += 1
        elif frame not in silence:
            return f"frame {position} is {frame:#x}, after {expected - 1} of {count} right ones"
    if expected <= count:
        return f"the last {count + 1 - expected} of {count} frames are missing"
    return None


def read_card():
    frames = array.array("I", (out / "card.wav").read_bytes()[44:])
    return frames, {0}


def read_loopback():
    """The two DSD bytes of both samples as one number, from the first marker to the first sample without one."""
    samples = array.array("I", (out / "dop.raw").read_bytes())
    first = next((i for i, sample in enumerate(samples) if sample), 0)
    frames = []
    for i in range(first, len(samples) - 1, 2):
        marker = (0x05, 0xFA)[len(frames) % 2]
        left, right = samples[i], samples[i + 1]
        if left >> 24 != marker or right >> 24 != marker:
            break
        frames.append(left >> 8 & 0xFFFF | (right >> 8 & 0xFFFF) << 16)
    return frames, {IDLE}


failed = 0
for name, read in {"pcm": read_card, "dop": read_loopback}.items():
    count = int((out / f"{name}.frames").read_text() or 0)
    frames, silence = read()
    fault = find_fault(frames, count, silence) if count else "it did not play"
    if name == "dop" and not fault and frames[-1] != IDLE:
        fault = "the markers stop before the period ends"
    print(f"{name}: {fault or f'{count} frames played, each once and in order, and silence'}")
    failed += fault is not None
sys.exit(failed)
