#!/usr/bin/env python3
"""Asks the backend's own web interface, for those who run the game: announcements, tables, players.

    PLAYFAB_SECRET_KEY=… tools/backend_admin.py ADDRESS '{"Key": "Production_WeeklyInvasionDetail", "Value": "…"}'

ADDRESS is that of one call; the request is read from standard input when it isn't given. With PLAYFAB_SESSION in place
of the secret key the call is made as the player whose session it is. Prints the reply; the exit code is 0 on success.
"""

import json
import os
import sys
import urllib.error
import urllib.parse
import urllib.request


class NoRedirect(urllib.request.HTTPRedirectHandler):
    """The secret goes to the address that was named, and to no other one."""

    def redirect_request(self, *_):
        return None


def credentials():
    for variable, header in (("PLAYFAB_SECRET_KEY", "X-SecretKey"), ("PLAYFAB_SESSION", "X-Authorization")):
        if os.environ.get(variable):
            return {header: os.environ[variable]}
    sys.exit("Set PLAYFAB_SECRET_KEY or PLAYFAB_SESSION.")


def main():
    if len(sys.argv) not in (2, 3) or sys.argv[1] in ("-h", "--help"):
        sys.exit(__doc__)
    address = urllib.parse.urlsplit(sys.argv[1])
    if address.scheme != "https" and address.hostname not in ("localhost", "127.0.0.1", "::1"):
        sys.exit("Secrets only travel by https.")
    body = json.dumps(json.loads(sys.argv[2] if len(sys.argv) == 3 else sys.stdin.read()))
    request = urllib.request.Request(sys.argv[1], body.encode(), {"Content-Type": "application/json", **credentials()})
    try:
        with urllib.request.build_opener(NoRedirect).open(request, timeout=30) as reply:
            print(reply.read().decode())
    except urllib.error.HTTPError as error:
        sys.exit(f"{error.code} {error.reason}\n{error.read().decode(errors='replace')}")
    except urllib.error.URLError as error:
        sys.exit(str(error.reason))


if __name__ == "__main__":
    main()
