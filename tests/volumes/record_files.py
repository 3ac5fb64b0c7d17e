"""Dictionaries and the record files that they describe, in a container or in a folder."""
import re
import struct
from collections import namedtuple
from datetime import timedelta

from blocks import FIRST_CHUNK, TEXT, TEXT_NO_CASE, Blocks, Entry, Index, code, code_number, require
from containers import moment

GROUP, MEMBERS = 0x8000, 0x3FFF  # in the type of an item
WITH_ITEMS, WITH_KEYS = 0x8000, 0x4000  # flags of a dictionary's entry
TAGGED, BIG_ENDIAN = 1, 0x8000  # flags of a record file
ALWAYS_LIVE = ("CMMN", "TBXF")  # their records may begin with zeros
KEY_BYTES = 99  # of a text key

Item = namedtuple("Item", "id type length offset repeat members")
Record = namedtuple("Record", "number is_live data")


class Folder:
    """Record files on their own, each with its index file beside it."""

    def __init__(self, path):
        self.path = path

    def names(self):
        return sorted(path.name for path in self.path.iterdir() if path.is_file())

    def read(self, name):
        return (self.path / name).read_bytes()

    def indexes(self, name):
        # The d of an extension like dad becomes an x; any other name gets an ending.
        index = re.sub(r"(\.[^.]{2})([dD])$", lambda found: found[1] + ("x" if found[2] == "d" else "X"), name)
        path = self.path / (index if index != name else name + ".idx")
        return Blocks(path).chunk(FIRST_CHUNK, path.name)[1] if path.exists() else {}


# --- Values ---

def turned(item_type, value):
    """A number the other way round; the sign of a decimal stays in front."""
    if item_type == 11:
        return value[:1] + value[:0:-1]
    return value[::-1] if item_type % 2 else value


def turned_record(items, data, start=0):
    """A record of the other byte order."""
    data = bytearray(data)
    for item in items:
        for place in range(start + item.offset, start + item.offset + item.length * item.repeat, item.length):
            if item.members:
                data[:] = turned_record(item.members, data, place)
            else:
                data[place:place + item.length] = turned(item.type, data[place:place + item.length])
    return bytes(data)


def decimal(data):
    digits, places = str(int.from_bytes(data[1:], "little")), data[0] & 15
    digits = digits.rjust(places + 1, "0")
    return "-" * (data[0] >> 7) + digits[:len(digits) - places] + ("." + digits[-places:] if places else "")


def value(item_type, data):
    """As people write it; nothing for an empty date or time."""
    number = int.from_bytes(data, "little", signed=item_type == 3)
    if item_type == 3:
        return number
    if item_type == 5:
        return str(moment(number, 0).date()) if number else None
    if item_type == 7:
        return str(timedelta(milliseconds=number)) if number != 0xFFFFFFFF else None
    if item_type == 9:
        return data.hex()
    if item_type == 11:
        return decimal(data)
    return data.decode("mac_roman").rstrip(" ")


def values(items, data, start=0):
    """The fields of a record: lists where they repeat, and groups within."""
    def one(item, place):
        if item.members:
            return values(item.members, data, place)
        return value(item.type, data[place:place + item.length])

    result = {}
    for item in items:
        found = [one(item, start + item.offset + item.length * i) for i in range(item.repeat)]
        result[item.id] = found[0] if item.repeat == 1 else found
    return result


# --- Dictionaries ---

def resources(data):
    """The byte order of a store, and its resources as (type, id, data); its map must name them all."""
    order = {b"mapl": ">", b"lpam": "<"}.get(data[:4])
    require(order, "no dictionary")
    found, place = {}, 0
    while place < len(data):
        require(place + 16 <= len(data), "the dictionary ends amid a header")
        kind, number, _, length = struct.unpack_from(order + "IIII", data, place)
        found[place] = code(kind), number, data[place + 16:place + 16 + length]
        require(place + 16 + length <= len(data), f"the resource {code(kind)} at {place} is cut off")
        place += 16 + length
    map_at, = struct.unpack_from(order + "I", data, 8)
    if map_at:
        require(found.get(map_at, " ")[0] == "rmap", f"the dictionary has no map at {map_at}")
        count, = struct.unpack_from(order + "I", data, map_at + 8)
        mapped = {}
        for i in range(count):
            kind, number, place, length = struct.unpack_from(order + "IIII", found[map_at][2], 16 * i)
            mapped[place] = code(kind), number, length
        listed = {place: (kind, number, len(content)) for place, (kind, number, content) in found.items()
                  if kind not in ("mapl", "rmap") and (kind != "rdel" or place in mapped)}
        require(mapped == listed, "the map of the dictionary differs from what it holds")
    return order, [resource for resource in found.values() if resource[0] not in ("mapl", "rmap", "rdel")]


def stored_items(order, data, place, count, inside):
    items = []
    while count > 0:
        word, kind, length, offset, repeat = struct.unpack_from(order + "IHHHH", data, place)
        members = kind & MEMBERS if kind & GROUP else 0
        require(length and offset + length * repeat <= inside, f"the field {code(word)} lies outside its record")
        place += 12
        items.append(Item(code(word), kind & MEMBERS, length, offset, repeat,
                          stored_items(order, data, place, members, length)))
        place += 12 * members
        count -= 1 + members
    return items


def stored_keys(order, data, record_length):
    count, = struct.unpack_from(order + "H", data)
    place, indexes = 4, []
    for _ in range(count):
        segments, flags, key_type, name, key_length = struct.unpack_from(order + "HhHIH", data, place)
        place += 12
        key = [struct.unpack_from(order + "HHH", data, place + 6 * i) for i in range(segments)]
        place += 6 * segments
        require(all(offset + length <= record_length for offset, length, _ in key),
                f"the key {code(name)} lies outside its record")
        if flags < 0:
            indexes.append((Index(key_type, key_length, flags & 0xFF), []))
        require(indexes, f"the key {code(name)} begins no index")
        indexes[-1][1].append(key)
    require(place == len(data), f"{len(data)} bytes of keys, not {place}")
    return indexes


def dictionary(order, tables):
    """A store of the tables, with a map of where they are."""
    room = 16 * max(64, len(tables))
    entries, data = b"", b""

    def header(kind, number, word, length):
        return struct.pack(order + "IiII", code_number(kind), number, word, length)

    for table in tables:
        content = table.pack(order)
        number = code_number(table.code)
        entries += header("fdic", number, 32 + room + len(data), len(content))
        data += header("fdic", number, 0, len(content)) + content
    return header("mapl", -1, 16, 0) + header("rmap", -1, len(tables), room) + entries.ljust(room, b"\0") + data


class Table:
    """A dictionary's entry: how a record file is named and made up, and its indexes, each with the keys that a record
    gives it. A key is a list of (place, length, type)."""

    def __init__(self, name, pattern, length, flags, items, indexes):
        self.code, self.pattern, self.length, self.flags = name, pattern, length, flags
        self.items, self.indexes = items, indexes
        self.tagged, self.big = bool(flags & TAGGED), bool(flags & BIG_ENDIAN)

    @classmethod
    def stored(cls, order, number, data):
        name = code(number)
        parts, = struct.unpack_from(order + "H", data, 4)
        length, flags, _, _, count = struct.unpack_from(order + "IIIII", data, 16)
        keys_at, keys_length = struct.unpack_from(order + "II", data, 40)
        items, indexes = [], []
        if parts & WITH_ITEMS:
            items_count, items_length = struct.unpack_from(order + "HH", data, 116)
            require(items_length == length, f"{name}: records of {length} bytes, with fields for {items_length}")
            items = stored_items(order, data, 128, items_count, length)
        if parts & WITH_KEYS:
            indexes = stored_keys(order, data[116 + keys_at:116 + keys_at + keys_length], length)
        require(len(indexes) == count, f"{name}: keys for {len(indexes)} indexes, not {count}")
        return cls(name, data[52:116].split(b"\0")[0].decode("mac_roman"), length, flags, items, indexes)

    def pack(self, order):
        items = struct.pack(order + "HHII", sum(1 + len(item.members) for item in self.items), self.length, 0, 0)
        for item in self.items:
            for part in (item, *item.members):
                kind = GROUP | len(part.members) if part.members else part.type
                items += struct.pack(order + "IHHHH", code_number(part.id), kind, *part[2:5])
        keys = b""
        for index, its_keys in self.indexes:
            for place, key in enumerate(its_keys):
                flags = 0 if place else (0x8000 | index.flags) - 0x10000
                keys += struct.pack(order + "HhHIH", len(key), flags, index.key_type, code_number(self.code),
                                    index.key_length)
                keys += b"".join(struct.pack(order + "HHH", *segment) for segment in key)
        keys = struct.pack(order + "HH", sum(len(its_keys) for _, its_keys in self.indexes), 0) + keys
        head = struct.pack(order + "IH6xIIIQI", 0, WITH_ITEMS | WITH_KEYS, 0, self.length, self.flags, 0,
                           len(self.indexes))
        return (head + struct.pack(order + "IIII", 0, len(items), len(keys), 0)
                + self.pattern.encode("mac_roman").ljust(64, b"\0") + items + keys + bytes(8 * len(self.indexes)))

    def records(self, data):
        """Every record, its numbers turned to this machine's order."""
        order = ">" if self.big else "<"
        start, slot, free = 0, self.length, []
        if self.tagged:
            start, slot = 26, self.length + 4
            tag, _, _, flags, rest, first = struct.unpack_from(order + "IIII6si", data)
            require(tag == code_number("btag"), f"{self.code}: no record file")
            require(not flags & 1, f"{self.code}: it wasn't closed cleanly")
            while first != -1:
                require(0 < first <= (len(data) - start) // slot and first not in free,
                        f"{self.code}: free record {first} after {free[-1:]}")
                free.append(first)
                first, = struct.unpack_from(order + "i", data, start + slot * (first - 1))
        require((len(data) - start) % slot == 0, f"{self.code}: its last record is cut off")
        result = []
        for number, place in enumerate(range(start, len(data), slot), 1):
            record = data[place:place + slot]
            if self.tagged:
                is_live = record[:4] == bytes(4)
                record = record[4:]
                require(is_live == (number not in free), f"{self.code}: record {number} is neither free nor there")
            else:
                is_live = any(record[:4]) or self.code in ALWAYS_LIVE
            result.append(Record(number, is_live, turned_record(self.items, record) if self.big else record))
        return result

    def pack_records(self, records):
        """A record file; the last free record is the first that will be used again."""
        order = ">" if self.big else "<"
        data, free = b"", -1
        for record in records:
            if self.tagged:
                data += struct.pack(order + "i", 0 if record.is_live else free)
                free = free if record.is_live else record.number
            data += turned_record(self.items, record.data) if self.big else record.data
        if self.tagged:
            data = struct.pack(order + "IIII6si", code_number("btag"), 0, 0, 0, b"", free) + data
        return data

    def keyed(self, records):
        """The indexes with the keys that these records give them."""
        result = []
        for index, keys in self.indexes:
            full = Index(index.key_type, index.key_length, index.flags)
            full.sort({Entry(self.key(index, key, record.data), record.number)
                       for record in records if record.is_live for key in keys})
            result.append(full)
        return result

    @staticmethod
    def key(index, segments, record):
        key = b"".join(turned(kind, record[offset:offset + length]) for offset, length, kind in segments)
        if index.key_type in (TEXT, TEXT_NO_CASE):
            return key[:index.key_length or KEY_BYTES].rstrip(b" ")
        return key[:index.key_length].ljust(index.key_length, b"\0")


def record_files(volume):
    """Each record file as (name, its table): those of the common archive, then those of the companies."""
    names = volume.names()
    for dictionary in names:
        found = re.fullmatch(r"DS(.+)\.vdic", dictionary)
        if not found:
            continue
        common = found[1]
        order, entries = resources(volume.read(dictionary))
        companies = {name[:len(common) + 3] for name in names
                     if re.match(re.escape(common) + r"[0-9][0-9A-Z]{2}(\.|$)", name)}
        tables = [Table.stored(order, number, data) for kind, number, data in entries if kind == "fdic"]
        for home in [common, *sorted(companies)]:
            for table in tables:
                name = table.pattern.replace("*", home, 1)
                if name in names:
                    yield name, table


def check_records(volume):
    """What is wrong with the record files: each index must hold the keys of the records, and no others."""
    for name, table in record_files(volume):
        expected = table.keyed(table.records(volume.read(name)))
        found = volume.indexes(name)
        if not found and isinstance(volume, Folder):
            continue  # copied out of a container, which kept the keys
        require(sorted(found) == list(range(len(expected))), f"{name}: indexes {sorted(found)}, not {len(expected)}")
        for number, index in enumerate(expected):
            own = found[number]
            require((index.key_type, index.key_length, index.flags) == (own.key_type, own.key_length, own.flags),
                    f"{name}: index {number} isn't made as described")
            missing = set(index.entries) ^ set(own.entries)
            require(not missing, f"{name}: index {number} and the records differ in {len(missing)} keys, "
                                 f"such as {sorted(missing)[:1]}")
