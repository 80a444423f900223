"""Compares what the drivers played with what card_player wrote: every frame once and in order, else only silence."""
import array
import pathlib
import sys

out = pathlib.Path(sys.argv[1])


def check_card(name, count):
    """The card records nothing while it stands still, and silence whenever it has nothing else."""
    expected = 1
    for position, frame in enumerate(array.array("I", (out / f"{name}.wav").read_bytes()[44:])):
        if frame == expected:
            expected += 1
        elif frame != 0:
            return f"frame {position} is {frame:#x}, after {expected - 1} of {count} right ones"
    if expected <= count:
        return f"the last {count + 1 - expected} of {count} frames are missing"
    return None


def check_loopback(name, count):
    """The markers run from the first frame to the end of the last period, and the driver's silence has none. When a stream
    stops, the loopback itself wipes some 4 ms at a random place of the last period."""
    period = 17640
    most_wiped = period // 5
    end = (count + period - 1) // period * period
    samples = array.array("I", (out / f"{name}.raw").read_bytes())
    first = next((i for i, sample in enumerate(samples) if sample), 0)
    if len(samples) < first + 2 * end:
        return "the recording is too short"
    wiped = 0
    for i in range(end):
        left, right = samples[first + 2 * i : first + 2 * i + 2]
        if left == right == 0 and i >= end - period and wiped < most_wiped:
            wiped += 1
            continue
        frame = i + 1 if i < count else 0x69696969
        marker = (0x05, 0xFA)[i % 2] << 24
        if left != marker | (frame & 0xFFFF) << 8 or right != marker | frame >> 16 << 8:
            return f"frame {i} of {count} and its silence is {left:#x} {right:#x}"
    return None


def check_speakers():
    """The card has its speakers in the order of wave files. It records the six channels at the pace of two, with gaps."""
    samples = array.array("h", (out / "usb.wav").read_bytes()[44:])
    frames = {tuple(samples[i : i + 6]) for i in range(0, len(samples) - 5, 6)} - {(0,) * 6}
    return None if frames == {(1, 2, 3, 4, 5, 6)} else f"the speakers play the channels {frames or 'of nothing'}"


failed = 0
for name, check in {"pcm": check_card, "steps": check_card, "dop": check_loopback}.items():
    count = int((out / f"{name}.frames").read_text() or 0)
    fault = check(name, count) if count else "it did not play"
    print(f"{name}: {fault or f'{count} frames played, each once and in order, and silence'}")
    failed += fault is not None
fault = check_speakers()
print(f"surround: {fault or 'each channel played from its speaker'}")
failed += fault is not None
sys.exit(failed)
