#!/usr/bin/env python3
"""Makes the text mapping and one message catalogue per language: build.py OUTDIR

English (en_GB.po) says which texts there are. Every other .po file here must have them all.
"""
import gettext
import io
import re
import subprocess
import sys
from pathlib import Path

HERE = Path(__file__).parent
ENGLISH = HERE / "en_GB.po"


def keys_of(po):
    return re.findall(r'^msgid "(.+)"$', po.read_text("utf-8"), re.M)


def placeholders(text):
    return sorted(set(re.findall(r"{{.*?}}", text)))


def faults(key, text, english):
    if text == key:
        yield "has no text"
        return
    if placeholders(text) != placeholders(english):
        yield f"needs the placeholders {placeholders(english)}, has {placeholders(text)}"
    if text.endswith(" ") != english.endswith(" "):
        yield "differs from English in the blank at its end"
    if key.startswith("appgeoinformation.") and text != english:
        yield "is the name of an app edition and must stay as in English"


def mapping(keys):
    sections = {}
    for key in keys:
        section, entry = key.replace("-", "_").split(".", 1)
        sections.setdefault(section, []).append(f"{entry}={key}\n")
    return "".join(f"[{name}]\n{''.join(entries)}" for name, entries in sections.items())


def main(outdir):
    catalogues = {}
    for po in sorted(HERE.glob("*.po")):
        made = subprocess.run(["msgfmt", "-o", "-", po], stdout=subprocess.PIPE)
        if made.returncode:
            sys.exit(f"{po.name}: msgfmt failed")
        catalogues[po] = made.stdout

    keys = keys_of(ENGLISH)
    text_in = {po: gettext.GNUTranslations(io.BytesIO(mo)).gettext for po, mo in catalogues.items()}
    errors = []
    for po, text in text_in.items():
        errors += [f"{po.name}: {key} is not in English" for key in set(keys_of(po)) - set(keys)]
        errors += [f"{po.name}: {key} {fault}" for key in keys for fault in faults(key, text(key), text_in[ENGLISH](key))]
    if errors:
        sys.exit("\n".join(errors))

    for po, mo in catalogues.items():
        folder = outdir / po.stem
        folder.mkdir(parents=True, exist_ok=True)
        (folder / "default.mo").write_bytes(mo)
    (outdir / "textmapping.ini").write_text(mapping(keys), "utf-8", newline="\n")


if __name__ == "__main__":
    if len(sys.argv) != 2:
        sys.exit(__doc__)
    main(Path(sys.argv[1]))
