#!/usr/bin/env python3
"""Makes coupons in the scene `coupons`, with a small server in place of the coupon service. $1 is the playground."""

import http.server
import json
import re
import subprocess
import sys
import tempfile
import threading

SCRIPT = """
until coupon_panel
click createButton
dump statusText
click newCodeButton
click createButton
dump statusText
click rewardsField
type Currency(HardCurrency,500)
key enter
type Chest(RareChest)
click createButton
dump statusText
click rewardsField
key erase
type ,2)
click createButton
wait 1
dump statusText
shot build/coupons.png
click oneTimeUseToggle
click forDevelopmentToggle
click createButton
wait 1
dump statusText
"""
STATUS = [
    "Coupon needs to be at least 6 characters long",
    "FAILED:  has wrong format",
    "FAILED: Chest(RareChest) has wrong format",
    "SUCCESS\nEnd point mode: Production",
    "FAILED: The server could not answer. Please try again later.\nEnd point mode: Development",
]

made = []


class Service(http.server.BaseHTTPRequestHandler):
    """Makes every coupon once."""

    def do_POST(self):
        body = self.rfile.read(int(self.headers["Content-Length"]))
        coupon = json.loads(body)
        self.send_response(409 if coupon["redeemCode"] in [old["redeemCode"] for _, _, old in made] else 200)
        self.end_headers()
        self.wfile.write(body)
        made.append((self.path, self.headers["Authorization"], coupon))

    def log_message(self, *_):
        pass


def main():
    server = http.server.ThreadingHTTPServer(("127.0.0.1", 0), Service)
    threading.Thread(target=server.serve_forever, daemon=True).start()
    address = f"http://127.0.0.1:{server.server_port}"
    with tempfile.NamedTemporaryFile("w", suffix=".txt") as script:
        script.write(SCRIPT)
        script.flush()
        run = subprocess.run(
            [sys.argv[1], "--headless", "--scene", "coupons", "--script", script.name,
             "--set", f"coupon.production={address}/players", "--set", f"coupon.development={address}/makers",
             "--set", "coupon.authorizationToken=operator"],
            capture_output=True, text=True)
    shown = re.findall(r'"<color=#\w+>(.*?)</color>"', run.stdout, re.DOTALL)
    assert run.returncode == 0 and shown == STATUS, f"{shown}\n{run.stdout}{run.stderr}"
    code = made[0][2]["redeemCode"]
    assert re.fullmatch(r"[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}", code), code
    rewards = ["Currency(HardCurrency,500)", "Chest(RareChest,2)"]
    assert made == [
        (f"/{service}/createPackage", "operator", {"redeemCode": code, "reusable": reusable, "rewards": rewards})
        for service, reusable in (("players", False), ("makers", True))
    ], made


main()
