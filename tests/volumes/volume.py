#!/usr/bin/env python3
"""Reads and writes the containers, record files, logs and backups that belong to archives. It shares nothing with the
program, so that each judges the other."""
import argparse
import json
import sys
import zlib
from datetime import datetime
from pathlib import Path

sys.dont_write_bytecode = True

import backups
import change_log
import example
from blocks import FIRST_CHUNK, Blocks, Fault, require
from containers import Container, NewFile, Writer, crash
from record_files import Folder, check_records, record_files, values


def opened(path):
    return Folder(path) if path.is_dir() else Container(path)


def check(options):
    """what is wrong with a container, an index file or a folder of record files; nothing when it is sound"""
    if not options.file.is_dir():
        blocks = Blocks(options.file)
        if not blocks.is_container:
            blocks.chunk(FIRST_CHUNK, "the index file")
            blocks.check_free()
            return
    volume = opened(options.file)
    require(not getattr(volume, "faults", None), "\n".join(getattr(volume, "faults", [])))
    check_records(volume)


def show(options):
    """the files of containers: name, type, length, check of the data, number of indexes, when changed"""
    for path in options.files:
        container = Container(path)
        require(not container.faults, f"{path}: {container.faults}")
        for file in container.files.values():
            print(path, file.name, file.type, file.length, zlib.crc32(file.read()), len(file.indexes), file.changed,
                  sep="\t")


def take(options):
    """copies the files out of a container; those that can't be read are named, and the others come"""
    container = Container(options.file)
    options.to.mkdir(parents=True, exist_ok=True)
    for file in container.files.values():
        require(file.name not in (".", "..") and "/" not in file.name, f"{file.name} is no name for a file")
        if not file.fault:
            (options.to / file.name).write_bytes(file.read())
    require(not container.faults, "\n".join(container.faults))


def records(options):
    """the records in the record files of a container or a folder, one a line"""
    volume = opened(options.file)
    for name, table in record_files(volume):
        for record in table.records(volume.read(name)):
            if record.is_live:
                print(name, record.number, json.dumps(values(table.items, record.data), ensure_ascii=False), sep="\t")


def keys(options):
    """the keys of each record file, in their order: index, record, key"""
    volume = opened(options.file)
    for name in volume.names():
        for number, index in sorted(volume.indexes(name).items()):
            for entry in index.entries:
                print(name, number, entry.reference, str(entry.key)[2:-1], sep="\t")


def write(options):
    """makes a container of a folder's files, with the indexes of its record files"""
    folder = Folder(options.file)
    tables = dict(record_files(folder))
    files = []
    for name in folder.names():
        data, indexes = folder.read(name), []
        if data[:4] == b"*CLU":
            continue  # the keys beside a record file, which a container has with it
        if name in tables:
            indexes = tables[name].keyed(tables[name].records(data))
        files.append(NewFile(name, data, b"DICT" if name.endswith(".vdic") else b"VDTA", 1, datetime.now(), indexes))
    put(options, options.to, files)


def sample(options):
    """makes a container of an earlier kind, with record files that have fields, keys and records of every sort"""
    put(options, options.file, example.files(options.shape))


def put(options, path, files):
    Writer(options.shape).write(path, files)
    if options.crashed:
        crash(path, options.shape)


def inflate(options):
    """gives back what a backup holds"""
    options.to.write_bytes(backups.inflate(options.file.read_bytes()))


def deflate(options):
    """makes a backup of a file, as earlier programs did"""
    options.to.write_bytes(backups.deflate(options.file.name, options.file.read_bytes()))


def log(options):
    """the entries of a transaction log: place, operation, transaction, kind, value, data"""
    for entry in change_log.entries(options.file.read_bytes()):
        print(*entry[:-1], entry.data.hex(), sep="\t")


def log_from(options):
    """makes a transaction log of such lines"""
    log = []
    for line in options.file.read_text().splitlines():
        place, operation, transaction, kind, value, data = line.split("\t")
        log.append(change_log.LogEntry(int(place), int(operation), int(transaction), kind, int(value),
                                       bytes.fromhex(data)))
    options.to.write_bytes(change_log.pack(log))


def main():
    parser = argparse.ArgumentParser(description=__doc__)
    commands = parser.add_subparsers(required=True, metavar="COMMAND")
    for command in (check, show, take, records, keys, write, sample, inflate, deflate, log, log_from):
        its = commands.add_parser(command.__name__.replace("_", "-"), help=command.__doc__,
                                  description=command.__doc__)
        its.set_defaults(run=command)
        if command is show:
            its.add_argument("files", type=Path, nargs="+")
        else:
            its.add_argument("file", type=Path)
        if command in (take, write, inflate, deflate, log_from):
            its.add_argument("to", type=Path)
        if command in (write, sample):
            its.add_argument("--shape", type=int, metavar="N",
                             help="its blocks lie about and are filled unevenly, in another way for each N")
            its.add_argument("--crashed", action="store_true", help="leaves it as a power cut does amid a change")
    options = parser.parse_args()
    try:
        options.run(options)
    except (Fault, OSError) as fault:
        print(fault, file=sys.stderr)
        return 1
    return 0


if __name__ == "__main__":
    sys.exit(main())
