"""A small archive of an earlier kind: a common part and two companies, with all sorts of fields, keys and records."""
import random
import struct
from datetime import datetime

from blocks import COUNTED, DUPLICATES, Index
from containers import NewFile
from record_files import BIG_ENDIAN, TAGGED, Item, Record, Table, dictionary

COMMON, COMPANIES = "hopl", ("hopl001", "hopl002")


def laid_out(*fields):
    """Items one after another: (id, type, length, repeat), or members in place of the length."""
    items, place = [], 0
    for name, kind, length, repeat in fields:
        members = []
        if isinstance(length, list):
            members, length = laid_out(*length)
        items.append(Item(name, kind, length, place, repeat, members))
        place += length * repeat
    return items, place


FIELDS, LENGTH = laid_out(
    ("recn", 3, 4, 1), ("CODE", 0, 10, 1), ("docn", 0, 18, 1), ("numb", 3, 4, 1),
    ("long", 3, 8, 1), ("date", 5, 2, 1), ("time", 7, 4, 1), ("flag", 8, 3, 1), ("rawb", 9, 5, 1),
    ("cost", 11, 8, 1), ("cash", 11, 16, 2),
    ("rows", 0, [("ARCD", 0, 5, 1), ("quan", 11, 8, 1), ("days", 5, 2, 3)], 4))
PLACE = {item.id: (item.offset, item.length, item.type) for item in FIELDS}


def index(key_type, key_length, *keys, flags=DUPLICATES | COUNTED):
    return Index(key_type, key_length, flags), [[PLACE[name] for name in key.split()] for key in keys]


INDEXES = [
    index(0, 12, "numb long"), index(1, 4, "numb"), index(2, 10, "CODE"), index(3, 13, "flag CODE"),
    index(4, 0, "CODE", "docn"), index(5, 0, "docn CODE", flags=DUPLICATES), index(6, 8, "cost"),
    index(7, 18, "docn"), index(8, 10, "CODE"), index(0, 6, "date recn", flags=COUNTED)]


def text(chance, length):
    """Few letters and digits, so that many keys begin alike."""
    return "".join(chance.choices("aAbB19", k=chance.randrange(length + 1))).ljust(length).encode()


def stored(chance, item, number):
    """Some value, now and then an empty or an extreme one."""
    if item.id == "recn":
        return struct.pack("<i", number)
    if item.members:
        return b"".join(stored(chance, member, number) for member in item.members for _ in range(member.repeat))
    if item.id == "docn":
        series, year = text(chance, 6), chance.randrange(100)
        return (series + b"%02d%d" % (year, chance.randrange(10 ** chance.randint(1, 9))) + text(chance, 1)).ljust(18)
    if item.type % 2 == 0:
        return text(chance, item.length)
    if item.type == 11:
        magnitude = chance.randrange(256 ** chance.randrange(item.length))
        sign = 0x80 if magnitude and chance.random() < 0.5 else 0
        return bytes([sign | chance.randrange(6)]) + magnitude.to_bytes(item.length - 1, "little")
    if item.type == 7:
        return struct.pack("<i", chance.choice([-1, 0, chance.randrange(86_400_000)]))
    return chance.choice([bytes(item.length), b"\xff" * item.length, chance.randbytes(item.length)])


def records(chance, count):
    return [Record(number, chance.random() < 0.8,
                   b"".join(stored(chance, item, number) for item in FIELDS for _ in range(item.repeat)))
            for number in range(1, count + 1)]


def files(shape):
    chance = random.Random(shape)
    tables = [
        Table("TBAI", "*.TBAI", LENGTH, TAGGED, FIELDS, INDEXES),
        Table("DBCF", "*.DBCF", LENGTH, TAGGED | BIG_ENDIAN, FIELDS, INDEXES),
        Table("TBXF", "*.TBXF", LENGTH, 0, FIELDS, []),
    ]
    common, length = laid_out(("zero", 3, 4, 1), ("name", 0, 4, 1), ("many", 3, 2, 1), ("rest", 0, 60, 1))
    companies = struct.pack("<i4sh60s", 0, b"Neri", len(COMPANIES), b" " * 60)
    common = Table("CMMN", "*", length, BIG_ENDIAN, common, [])
    result = [NewFile(f"DS{COMMON}.vdic", dictionary(">", [common, *tables]), b"DICT", 1, datetime.now(), []),
              NewFile(COMMON, common.pack_records([Record(1, True, companies)]), b"VDTA", 1, datetime.now(), [])]
    for place, table in enumerate(tables):
        for home in COMPANIES if place else [COMMON]:
            content = records(chance, 300)
            result.append(NewFile(table.pattern.replace("*", home), table.pack_records(content), b"VDTA", 1,
                                  datetime.now(), table.keyed(content)))
    return result
