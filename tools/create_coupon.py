#!/usr/bin/env python3
"""Creates a coupon at the coupon service, for those who run the game.

    COUPON_SERVICE=https://… COUPON_AUTHORIZATION=… tools/create_coupon.py [--code CODE] [--reusable] REWARD...

    REWARD is written as in the tables: "Currency(HardCurrency,500)" "Chest(RareChest,2)"

Without a code a new one is made. A reusable one opens for every player, any other one for the first. COUPON_SERVICE is
the address that the game has under `coupon.production` or `coupon.development` in its settings. Prints the code; the exit
code is 0 on success.
"""

import argparse
import json
import os
import re
import sys
import urllib.error
import urllib.parse
import urllib.request
import uuid

from backend_admin import NoRedirect

MIN_LENGTH = 6
KINDS = ("Currency", "Boost", "InstantCash", "Character", "DragonSoul", "Chest", "Subscription", "DailyReward")


def check_reward(reward):
    """The kind, then at least two arguments of which the second one is a whole number."""
    command = re.fullmatch(r"\s*(\w+)\((.*)\)\s*", reward)
    arguments = [argument.strip() for argument in command[2].split(",")] if command else []
    if not command or command[1] not in KINDS or len(arguments) < 2 or not re.fullmatch(r"[+-]?\d+", arguments[1]):
        sys.exit(f"{reward} has wrong format")


def create(service, authorization, coupon):
    request = urllib.request.Request(
        service + "/createPackage",
        json.dumps(coupon).encode(),
        {"Content-Type": "application/json; charset=UTF-8", "Authorization": authorization},
    )
    with urllib.request.build_opener(NoRedirect).open(request, timeout=30) as reply:
        return json.load(reply)


def main():
    parser = argparse.ArgumentParser(description=__doc__, formatter_class=argparse.RawDescriptionHelpFormatter)
    parser.add_argument("--code", default=str(uuid.uuid4()))
    parser.add_argument("--reusable", action="store_true")
    parser.add_argument("rewards", metavar="REWARD", nargs="+")
    wanted = parser.parse_args()
    service, authorization = os.environ.get("COUPON_SERVICE"), os.environ.get("COUPON_AUTHORIZATION")
    if not service or not authorization:
        sys.exit("Set COUPON_SERVICE and COUPON_AUTHORIZATION.")
    address = urllib.parse.urlsplit(service)
    if address.scheme != "https" and address.hostname not in ("localhost", "127.0.0.1", "::1"):
        sys.exit("Secrets only travel by https.")
    if len(wanted.code) < MIN_LENGTH:
        sys.exit(f"Coupon needs to be at least {MIN_LENGTH} characters long")
    for reward in wanted.rewards:
        check_reward(reward)
    try:
        made = create(service, authorization,
                      {"redeemCode": wanted.code, "reusable": wanted.reusable, "rewards": wanted.rewards})
    except urllib.error.HTTPError as error:
        sys.exit(f"{error.code} {error.reason}\n{error.read().decode(errors='replace')}")
    except urllib.error.URLError as error:
        sys.exit(str(error.reason))
    print(made["redeemCode"])


if __name__ == "__main__":
    main()
