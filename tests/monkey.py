#!/usr/bin/env python3
"""Lets a hand without a plan play the game, with everything that can go wrong in between, and looks for what breaks.

    tests/monkey.py build/release/monkey [--seed 7] [--minutes 60 | --days 30 | --travels 4] [--keep FOLDER]

One seed is one player: several lives of the program over one folder, some of them killed. After each life the log must
hold no error, and what was saved must be there at the next start. The same seed plays the same again. When something
breaks, everything that is needed to see it once more is printed, and the folder stays.
"""

import argparse
import base64
import datetime
import json
import pathlib
import random
import re
import shutil
import subprocess
import sys
import tempfile

# What the log may say of the troubles that the script brings.
EXPECTED = re.compile(
    "PlayFabException|can't be reached|one is on its way$|has failed$|No advertisement: |There is no network$"
    "|Exception_WebRequest_|HTTP/1.1 404|has broken off$|there is no such account$|belongs to another account$"
)

FAULT = re.compile(r"\] (Error|Exception): |Sanitizer|runtime error|terminate called")

LANGUAGES = "en de fr es it pt ru tr ar ja ko th vi zh-Hans zh-Hant id".split()

# What would take weeks to come by.
GIFTS = """
floors 6
dragon sproddle 1 40
dragon humbly 2 30
dragon ripplet 4 520
manager brisk
money Soft0 900000000000000
money Soft1 900000
money HardCurrency 3000
money GachaTicket 5
reward Boost(5,10m,2)
reward InstantCash(2h,3)
reward Chest(NormalChest,3)
reward Chest(RareChest,2)
reward DragonSoul(Specific,3,60)
reward Character(Dragon,flapkin)
reward Character(Dragon,flapkin)
reward Character(Dragon,flapkin)
reward Character(Dragon,flapkin)
""".split("\n")


def trouble(dice):
    """Something that happens to the player, or to the world outside."""
    return dice.choice(
        [
            lambda: f"away {dice.choice([10, 100, 400, 4000, 40000, 200000])}",
            lambda: f"clock {dice.choice([-1, 1]) * dice.choice([50, 5000, 90000, 3000000])}",
            lambda: f"service ads {dice.choice(['earned', 'declined', 'none', 'asked', 'failed 509', 'failed 1055'])}",
            lambda: f"service {dice.choice(['offline', 'online', 'online'])}",
            lambda: f"service delay {dice.choice([0, 0, 1, 7])}",
            lambda: f"service fail {dice.choice([1350, 1199])}",
            lambda: f"service clock {dice.choice([0, 0, 3600, -3600])}",
            lambda: f"service signin {dice.choice(['Anna', 'Ben', ''])}".strip(),
            lambda: f"window {dice.choice(['540x960', '360x900', '1280x720', '800x800'])}",
            lambda: "television",
            lambda: "warehouse 5000000",
        ]
    )()


def script(dice, minutes, gifts):
    lines = [f"taps {dice.randint(1, 9)}"] if dice.random() < 0.3 else []
    lines += ["home", *(GIFTS if gifts else []), "books"]
    for _ in range(round(minutes * 2)):
        lines += [f"taps {dice.randint(5, 50)}", trouble(dice)]
    lines += ["service online", "service delay 0", "service ads earned", "home"]
    # The program ends in the middle of something, and sometimes without a warning.
    lines += [f"taps {dice.randint(1, 100)}", "kill" if dice.random() < 0.4 else ""]
    return "\n".join(line for line in lines if line) + "\n"


def undated(value):
    """The same without dates: those that seem to lie ahead are put right at each start."""
    if isinstance(value, dict):
        return {key: undated(each) for key, each in value.items()}
    if isinstance(value, list):
        return [undated(each) for each in value]
    return "a date" if isinstance(value, int) and value > 10**17 else value


def saved(folder):
    """What the player must find again, whatever the time is."""
    file = folder / "data"
    data = json.loads(base64.b64decode(file.read_bytes()))
    when = data["TimeStamp"]
    for changing in "TimeStamp Account InDoubt Statistics StatisticDisplay Version Notifier TutorialProgress Boost DailyLimit DailyMission PackageRecord".split():
        data.pop(changing, None)
    data["Currency"].pop("Soft0")  # the tower earns on
    data["Currency"].pop("Soft1")
    for name, gone in {"Worlds": "savedIdleCash lastCollected lastIdleCashUpdate", "Floors": "currentMoney",
                       "Elevators": "elevatorCurrentFloor elevatorCurrentMoney warehouseCurrentMoney"}.items():
        for record in data[name]:
            for member in gone.split():
                record.pop(member, None)
    data["Collection"].sort()
    for mission in [data["MainMission"], *data["Achievement"]]:
        mission.pop("progressValue")  # looks at all that the player has by now
    # One that has run out may still be there, if the clock couldn't be asked.
    data["Subscription"] = [each for each in data["Subscription"]
                            if each["_startTime"] + each["durationDay"] * 864 * 10**9 > when]
    for subscription in data["Subscription"]:
        subscription.pop("begunOffline", None)  # until the server's clock has answered
    return undated(data), when


class Player:
    """One player has two devices, which meet in the cloud. `world` holds the files of all three."""

    def __init__(self, program, seed, folder):
        self.program, self.seed, self.folder = program.resolve(), seed, folder.resolve()
        self.world = self.folder / "world"
        self.world.mkdir()
        self.dice = random.Random(seed)
        self.clock = datetime.datetime(2024, 5, 1, 12)
        self.lives = 0
        self.played = 0.0  # minutes of game time
        self.tutorial = "on" if self.dice.random() < 0.2 else "off"

    def live(self, device, text, *options):
        """One run of the program."""
        self.lives += 1
        life = self.folder / f"life-{self.lives}"
        life.mkdir()
        shutil.copytree(self.world, life / "world")
        (life / "script.txt").write_text(text)
        self.command = [
            *f"{self.program} --headless --dt 0.05 --seed {self.seed * 1000 + self.lives}".split(),
            *f"--clock {self.clock.isoformat(timespec='seconds')} --script {life}/script.txt".split(),
            *f"--data {self.world}/{device} --backend {self.world}/cloud --set tutorial={self.tutorial}".split(),
            *"--set service.mode=Development --set cheats=none".split(),
            *options,
        ]
        with open(life / "out.txt", "w") as output:
            try:
                code = subprocess.run(self.command, stdout=output, stderr=subprocess.STDOUT, timeout=3600).returncode
            except subprocess.TimeoutExpired:
                code = "a hang"
        log = (life / "out.txt").read_text(errors="replace").splitlines()
        self.played += max((float(line[1:9]) for line in log[-20:] if re.match(r"\[ *[\d.]+\]", line)), default=0) / 60
        faults = [line for line in log if FAULT.search(line) and not EXPECTED.search(line)]
        if faults or code not in (0, -9):
            self.fail(f"ended with {code}", faults + ["The last taps:"] + [x for x in log if "The hand " in x][-8:])

    def fail(self, what, details):
        print(f"\nSeed {self.seed}, life {self.lives}: {what}", *details[:20], sep="\n")
        print(f"Once more: rm -r {self.world}; cp -r {self.folder}/life-{self.lives}/world {self.folder};",
              *self.command)
        sys.exit(1)

    def play(self, minutes):
        device = self.dice.choice(["phone", "phone", "tablet"])
        options = ["--offline"] if self.dice.random() < 0.15 else []
        options += ["--language", self.dice.choice(LANGUAGES)]
        options += ["--set", f"device.id={self.dice.choice([device, 'phone'])}"]
        # The guide counts on it that the player has nothing yet.
        gifts = self.tutorial == "off" and not (self.world / device).exists()
        self.live(device, script(self.dice, minutes, gifts), *options)
        before, when = saved(self.world / device)
        self.clock = datetime.datetime(1, 1, 1) + datetime.timedelta(microseconds=when // 10, seconds=1)
        self.live(device, "wait 6\n")
        after, _ = saved(self.world / device)
        if before != after:
            self.fail("what was saved has changed",
                      [f"{key}: {str(before[key])[:300]}\n  is now {str(after.get(key))[:300]}"
                       for key in before if before[key] != after.get(key)])
        self.clock += datetime.timedelta(minutes=self.dice.choice([0, 3, 200, 3000, -2000]))

    def travel(self, starts):
        """Somebody leaves the device at any moment and plays on elsewhere."""
        self.tutorial = "off"
        for _ in range(starts):
            end = self.dice.choice(["", "kill\n"])
            offline = ["--offline"] * (self.dice.random() < 0.25)
            self.live("phone", f"travel {self.dice.randint(60, 900)}\n" + end, *offline)
            self.clock += datetime.timedelta(days=100)

    def visit(self, days):
        """Half an hour on the first day, then three visits a day, and nothing that goes wrong."""
        self.tutorial = "off"
        lines = ["home", *GIFTS, "tour", "taps 1800", "home"]  # without the books, which take memory themselves
        for _ in range(days):
            for absence in 14400, 18000, 52000:
                lines += ["taps 90", "home", f"away {absence}", "home"]
            lines += ["memory"]
        self.live("phone", "\n".join(lines) + "\n")
        log = (self.folder / "life-1/out.txt").read_text(errors="replace")
        memory = [int(number) / 1024 for number in re.findall(r"Memory: (\d+)", log)]
        size = (self.world / "phone/data").stat().st_size
        print(f"{memory[0]:.1f} MB on the first day, {memory[-1]:.1f} on the last; the save has {size / 1000:.0f} kB")
        # The first day has seen every screen. What comes later is what the player owns more of: a little in the first
        # month, less and less after it.
        if memory[-1] > memory[0] * (1.1 if days <= 30 else 1.2) or size > 10**6:
            self.fail("that is too much", [])


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("program", type=pathlib.Path)
    parser.add_argument("--seed", type=int, default=1)
    parser.add_argument("--minutes", type=float, default=6, help="of game time")
    parser.add_argument("--days", type=int, default=0, help="of quiet visits, instead of anything that goes wrong")
    parser.add_argument("--travels", type=int, default=0, help="starts on a device that somebody often leaves for another")
    parser.add_argument("--keep", type=pathlib.Path, help="a folder for everything that happens")
    arguments = parser.parse_args()
    folder = arguments.keep or pathlib.Path(tempfile.mkdtemp(prefix="monkey-"))
    folder.mkdir(parents=True, exist_ok=True)
    player = Player(arguments.program, arguments.seed, folder)
    if arguments.days:
        player.visit(arguments.days)
    player.travel(arguments.travels)
    while not arguments.days and not arguments.travels and player.played < arguments.minutes:
        player.play(min(arguments.minutes, 10))
    if not arguments.keep:
        shutil.rmtree(folder)
    print(f"Seed {arguments.seed}: {player.played:.0f} minutes in {player.lives} lives, and nothing broke.")


if __name__ == "__main__":
    main()
