#!/usr/bin/env python3
"""Generates a data model from its component catalogue; README.md describes the format.

generate.py model|snapshots <catalogue folder> <output folder> <include folder> <namespace>

Prints the sources to compile. Unchanged files keep their time stamps, so that they aren't compiled again."""
import pathlib
import sys

sys.dont_write_bytecode = True

from catalogue import Catalogue, CatalogueError
from cpp_output import ModelOutput
from snapshot_output import SnapshotOutput

OUTPUTS = {"model": ModelOutput, "snapshots": SnapshotOutput}


def update(folder, files):
    for path in folder.rglob("*"):
        if path.is_file() and str(path.relative_to(folder)) not in files:
            path.unlink()
    for name, text in files.items():
        path = folder / name
        if not path.exists() or path.read_text() != text:
            path.parent.mkdir(parents=True, exist_ok=True)
            path.write_text(text)


def main():
    if len(sys.argv) != 6:
        sys.exit(__doc__)
    what, catalogue_folder, output, include_folder, namespace = sys.argv[1:]
    try:
        catalogue = Catalogue(sorted(pathlib.Path(catalogue_folder).glob("*.txt")))
        files = OUTPUTS[what](catalogue, include_folder, namespace).files
    except CatalogueError as error:
        sys.exit(str(error))
    update(pathlib.Path(output), files)
    print(*(f"{output}/{name}" for name in files if name.endswith(".cpp")), sep=";", end="")


if __name__ == "__main__":
    main()
