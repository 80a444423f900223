#!/usr/bin/env python3
"""Random clicks and keys on pages of the gallery, until it ends with a fault, hangs or cannot be left.

Each seed is one start of the gallery; the same seed brings the same input again, though not at the same moments.
"""
import argparse
import itertools
import os
import pathlib
import random
import re
import shutil
import signal
import subprocess
import sys
import tempfile
import time

ROOT = pathlib.Path(__file__).resolve().parents[2]
PAGES = re.findall(r'{"(\w+)"', (ROOT / "tests/UI/gallery/Pages.cpp").read_text())
KEYS = """a b e 1 minus space Tab shift+Tab Left Right Up Down Home End Prior Next BackSpace Delete Insert F2 F3 F4 Menu
    shift+Left shift+Right shift+Up shift+Down shift+Home shift+End ctrl+Left ctrl+Right ctrl+Home ctrl+End
    ctrl+BackSpace ctrl+Delete ctrl+a ctrl+b ctrl+c ctrl+f ctrl+i ctrl+v ctrl+x ctrl+y ctrl+z alt+Down""".split()
ROUNDS = 25
PATIENCE = 40  # seconds until a window that does not close counts as stuck

# One desktop, and no menus of the window manager's own.
OPENBOX = """<openbox_config xmlns="http://openbox.org/3.4/rc"><desktops><number>1</number></desktops>
<keyboard><keybind key="A-F4"><action name="Close"/></keybind></keyboard>
<mouse><context name="Client"><mousebind button="Left" action="Press"><action name="Focus"/><action name="Raise"/>
</mousebind></context></mouse></openbox_config>"""


def start_screen(home, scale):
    """An X server with a window manager; programs that the gallery might open are missing there."""
    read, write = os.pipe()
    server = subprocess.Popen(["Xvfb", "-displayfd", str(write), "-screen", "0", "1800x1600x24", "-noreset"],
                              pass_fds=[write], stderr=subprocess.DEVNULL)
    os.close(write)
    os.environ["DISPLAY"] = ":" + os.read(read, 20).decode().strip()
    for name in "xdg-open", "zenity", "kdialog":
        (home / name).symlink_to("/bin/false")
    os.environ.update(HOME=str(home), VELMORA_HOME=str(home), VELMORA_LOG="0", PATH=f"{home}:{os.environ['PATH']}",
                      ASAN_OPTIONS="handle_abort=1:intercept_tls_get_addr=0", UBSAN_OPTIONS="print_stacktrace=1",
                      LSAN_OPTIONS=f"suppressions={ROOT}/tests/leaks.txt:print_suppressions=0")
    subprocess.run(["xprop", "-root", "-f", "RESOURCE_MANAGER", "8s", "-set", "RESOURCE_MANAGER",
                    f"Xft.dpi: {round(96 * scale)}"], check=True)
    (home / "rc.xml").write_text(OPENBOX)
    ready = home / "ready"
    manager = subprocess.Popen(["openbox", "--config-file", home / "rc.xml", "--startup", f"touch {ready}"],
                               stdout=subprocess.DEVNULL, stderr=subprocess.DEVNULL)
    wait_for(ready.exists, 20)
    return [manager, server]


def wait_for(condition, seconds):
    end = time.monotonic() + seconds
    while not condition() and time.monotonic() < end:
        time.sleep(0.05)
    return condition()


def xdotool(commands):
    subprocess.run(["xdotool", "-"], input="\n".join(commands) + "\n", text=True, stdout=subprocess.DEVNULL,
                   stderr=subprocess.DEVNULL)


def make_input(rnd, window, places):
    if rnd.random() < 0.5:
        return ["key " + (rnd.choice(["Return", "Escape"]) if rnd.random() < 0.01 else rnd.choice(KEYS))]
    if rnd.random() < 0.7:
        x, y, width, height = rnd.choice(places)
        move = f"mousemove --window {window} {x + int(rnd.random() * width)} {y + int(rnd.random() * height)}"
    else:  # what opens does so near the pointer
        move = f"mousemove_relative -- {rnd.randint(-120, 120)} {rnd.randint(-120, 120)}"
    button = rnd.choices([1, 2, 3, 4, 5], [10, 1, 2, 2, 2])[0]
    action = rnd.choices(["click", "double", "drag"], [6, 2, 2])[0]
    if action == "drag":
        return [move, f"mousedown {button}", f"mousemove_relative -- {rnd.randint(-80, 80)} {rnd.randint(-60, 60)}",
                f"mouseup {button}"]
    return [move, f"click --repeat {2 if action == 'double' else 1} --delay 40 {button}"]


def play(gallery, page, seed, home):
    """Answers what went wrong, None for nothing, and the last input."""
    rnd = random.Random(f"{page} {seed}")
    output = home / "output"
    with open(output, "w") as out, open(home / "errors", "w") as errors:
        program = subprocess.Popen([gallery, page], stdout=out, stderr=errors, cwd=home)
    inputs = []
    if not wait_for(lambda: program.poll() is not None or "window" in output.read_text(), PATIENCE):
        program.kill()
        return "shows no window", inputs
    window = re.search(r"^window (\d+)", output.read_text(), re.M)
    for _ in range(ROUNDS):
        places = dict(re.findall(r"^place (\S+) (.*)$", output.read_text(), re.M))
        if program.poll() is not None or not window or not places:
            break
        places = [[int(number) for number in place.split()] for place in places.values()]
        commands = [command for _ in range(8) for command in make_input(rnd, window[1], places)]
        inputs.append("; ".join(commands))
        xdotool(commands)

    end = time.monotonic() + PATIENCE
    while program.poll() is None and time.monotonic() < end:
        xdotool(["mouseup 1", "key Escape", "key alt+F4", "sleep 0.2"])
    if program.poll() is None:
        subprocess.run(["import", "-window", "root", ROOT / "build/monkey.png"])
        program.send_signal(signal.SIGABRT)  # AddressSanitizer tells where it is
        wait_for(lambda: program.poll() is not None, PATIENCE)
        program.kill()
        return "hangs or is stuck, see build/monkey.png", inputs
    return f"ended with {program.returncode}" if program.returncode else None, inputs


def main():
    signal.signal(signal.SIGTERM, lambda *_: sys.exit(1))
    parser = argparse.ArgumentParser(description=__doc__)
    parser.add_argument("pages", nargs="*", default=PAGES)
    parser.add_argument("--seconds", type=float, default=600)
    parser.add_argument("--seed", type=int, default=1, help="the first one")
    parser.add_argument("--scale", type=float, default=1)
    parser.add_argument("--gallery", type=pathlib.Path, default=ROOT / "build/debug/bin/gallery")
    options = parser.parse_args()
    end = time.monotonic() + options.seconds
    with tempfile.TemporaryDirectory() as folder:
        home = pathlib.Path(folder)
        shutil.copytree(ROOT / "tests", home / "tests")  # for the page with a tree of files
        helpers = start_screen(home, options.scale)
        try:
            for seed, page in ((seed, page) for seed in itertools.count(options.seed) for page in options.pages):
                if time.monotonic() > end:
                    print(f"Nothing found up to seed {seed}.")
                    return
                fault, inputs = play(options.gallery.resolve(), page, seed, home)
                if fault:
                    print(f"{page} --seed {seed} --scale {options.scale}: {fault}. The last input:", *inputs[-5:],
                          (home / "errors").read_text(errors="replace")[:8000], sep="\n")
                    sys.exit(1)
        finally:
            for helper in helpers:
                helper.terminate()
                helper.wait()


if __name__ == "__main__":
    main()
