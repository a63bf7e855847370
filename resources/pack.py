#!/usr/bin/env python3
"""Lays out what the app is shipped with: pack.py CONTENT RESOURCES

CONTENT holds what the other builders made: art/, texts/ and sounds/. Files are linked, so this takes next to no space.
"""
import json
import os
import re
import sys
from pathlib import Path

# These come later: with the package of a feature, with that for dense screens, or one by one from the content network.
# The ticket of the Halloween album shows in the main bar, also before the album was ever opened.
FEATURES = r"(bigwinner|roadtovegas[a-z]{0,2}|scrapbook(?!/halloween2016/(ticket|ico_check))|xmas2016|multiwheel|advpaylayer|magiccard[12]pack)/"
NOT_SHIPPED = re.compile(rf"\.|content/|{FEATURES}|(?!assets/|(editions/\w+/)?splashscreen/).*@4x\.png$")


def files(folder):
    return {path.relative_to(folder).as_posix(): path for path in folder.rglob("*") if path.is_file()}


def tag(path):
    """Changes whenever the file does."""
    about = path.stat()
    return f"{about.st_size:x}-{about.st_mtime_ns // 1000:x}"


def lay(folder, wanted):
    """Makes the folder hold exactly these files: name → source."""
    for name, old in files(folder).items():
        if name not in wanted:
            old.unlink()
    for name, source in wanted.items():
        target = folder / name
        if target.exists():
            if target.samefile(source):
                continue
            target.unlink()
        target.parent.mkdir(parents=True, exist_ok=True)
        os.link(source, target)


def main(content, resources):
    shipped = {}
    for name, path in files(content / "art").items():
        if not NOT_SHIPPED.match(name):
            shipped[name if name.startswith("assets/") else "assets/res/" + name] = path
    for name, path in files(content / "sounds").items():
        if name.startswith(("sfx/", "music/")):
            shipped["assets/sounds/" + name] = path
    for name, path in files(content / "texts").items():
        shipped["fallback/" + name] = path

    shipped["settings.json"] = Path(__file__).parent / "settings.json"

    tags = {"production/" + name: tag(path) for name, path in files(content / "art/content").items()}
    shipped["fallback/cv.json"] = content / "cv.json"
    shipped["fallback/cv.json"].write_text(json.dumps(tags))
    lay(resources, shipped)


if __name__ == "__main__":
    if len(sys.argv) != 3:
        sys.exit(__doc__)
    main(Path(sys.argv[1]), Path(sys.argv[2]))
