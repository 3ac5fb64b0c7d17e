"""Containers: one file that holds many, each with its indexes."""
import random
import struct
import zlib
from collections import namedtuple
from datetime import datetime, timedelta

from blocks import (ADDRESSES, AREA, BLOCK, COUNTED, FIRST_CHUNK, HEADER, SLOTS, TEXT_NO_CASE, Blocks, Entry, Fault,
                    Index, require)

DAY_0 = datetime(1900, 3, 1)
FILE = struct.Struct(">4sIHHIHII7i")  # type, length, kind, made, changed, nothing, where its data are


def moment(day, milliseconds):
    return DAY_0 + timedelta(days=day, milliseconds=milliseconds)


def day_and_time(when):
    passed = when - DAY_0
    return passed.days, passed.seconds * 1000


class StoredFile:
    """A file of a container. What is wrong with it is its `fault`; it then has no data."""

    def __init__(self, container, name, address):
        self.name, self.address, self.fault = name, address, None
        self.type, self.length, self.kind, self.changed, self.indexes, self.blocks = "", 0, 0, None, {}, []
        try:
            information, self.indexes = container.chunk(address, name)
            kind, self.length, self.kind, _, _, day, time, _, *tree = FILE.unpack_from(information)
            self.type, self.changed = kind.decode("mac_roman"), moment(day, time)
            require(not any(information[FILE.size:]), f"{name}: there is more information than a file has")
            if tree[0]:
                self.read_tree(container, tree)
            else:
                require(not any(tree) and not self.length, f"{name}: {self.length} bytes, and no data")
        except Fault as fault:
            self.fault = str(fault)
        self.data = container.data

    def read_tree(self, container, tree):
        root, size, _, _, started, count, last = tree
        leaves = []
        self.read_addresses(container, root, b"*LSR", 0, leaves)
        require(size == AREA, f"{self.name}: {size} bytes in a block")
        require(count == len(self.blocks) == -(-self.length // AREA),
                f"{self.name}: {self.length} bytes in {len(self.blocks)} blocks, said to be {count}")
        require(last == leaves[-1] and started == ADDRESSES * (len(leaves) - 1),
                f"{self.name}: {len(leaves)} blocks of addresses up to {leaves[-1]}, not {last} after {started}")

    def read_addresses(self, container, address, marker, parent, leaves):
        """Adds the data blocks below a block of addresses; answers how many each of its entries may cover."""
        block = container.claim(address, marker, self.name)
        where = f"{self.name}: block {address}"
        flags, count, span, first, above = struct.unpack_from(">HHIII", block, HEADER)
        require(not any(block[8:HEADER]) and flags <= 1 and count <= ADDRESSES and above == parent,
                f"{where} has flags {flags}, {count} addresses and the parent {above}")
        require(first == len(self.blocks), f"{where} begins with data block {first}, not {len(self.blocks)}")
        covered = 1
        for entry in struct.unpack_from(f">{count}I", block, 36):
            if flags:
                self.read_data(container, entry)
            else:
                covered = ADDRESSES * self.read_addresses(container, entry, b"*LSA", address, leaves)
        require(span == covered, f"{where} covers {span} with an address, not {covered}")
        if flags:
            leaves.append(address)
        return span

    def read_data(self, container, address):
        block = container.claim(address, b"*DAT", self.name)
        number = len(self.blocks)
        used = min(AREA, self.length - AREA * number)
        expected = (0, number, used, self.address % 65536)
        found = struct.unpack_from(">IIHH", block, 8)
        require(found == expected, f"{self.name}: block {address} says {found}, not {expected}")
        self.blocks.append(address)

    def read(self):
        require(not self.fault, self.fault)
        parts = [self.data[address + HEADER:address + BLOCK] for address in self.blocks]
        return b"".join(parts)[:self.length]


class Container:
    """All files of a container by their names, and what is wrong beside them."""

    def __init__(self, path):
        blocks = Blocks(path)
        require(blocks.is_container, "an index file, no container")
        _, indexes = blocks.chunk(FIRST_CHUNK, "the directory")
        require(0 in indexes and indexes[0].key_type == TEXT_NO_CASE, "there is no directory")
        self.files = {}
        for entry in indexes[0].entries:
            name = entry.key.decode("mac_roman")
            self.files[name] = StoredFile(blocks, name, entry.reference)
        self.faults = [file.fault for file in self.files.values() if file.fault]
        if not self.faults:
            try:
                blocks.check_free()
            except Fault as fault:
                self.faults.append(str(fault))

    def names(self):
        return list(self.files)

    def read(self, name):
        return self.files[name].read()

    def indexes(self, name):
        return self.files[name].indexes


NewFile = namedtuple("NewFile", "name data type kind changed indexes")


class Writer:
    """Makes a container. With a shape its blocks lie about, are filled unevenly, and leave free ones between them:
    as sound as a tidy one, but none that a program would write in one go."""

    def __init__(self, shape=None):
        self.random = random.Random(shape)
        self.tidy = shape is None
        self.blocks, self.end, self.free = {}, 2 * BLOCK, []

    def new_block(self):
        if not self.free:
            self.free = [self.end + BLOCK * i for i in range(1 if self.tidy else 16)]
            self.end += BLOCK * len(self.free)
        return self.free.pop(self.random.randrange(len(self.free)))

    def put(self, marker, address, content):
        self.blocks[address] = (marker + struct.pack(">I", address) + content).ljust(BLOCK, b"\0")

    def limit(self):
        return AREA if self.tidy else self.random.randint(AREA // 3, AREA)

    def put_index(self, index):
        """The tree is made level by level: of what stands on one, each entry between two blocks goes up."""
        entries = [(entry, -1, 1) for entry in index.entries]  # with the block behind it, and the keys up to there
        leftmost, left_count, levels = -1, 0, 0
        while True:
            levels += 1
            above, groups = [], self.grouped(index, entries)
            for group, separator in groups:
                address = self.new_block()
                total = left_count + sum(count for _, _, count in group)
                content = b"".join(self.packed(index, *item) for item in group)
                self.put(b"*BRO" if len(groups) == 1 else b"*BTR", address,
                         struct.pack(">iIHH", leftmost, left_count, len(content), 0) + content)
                if above:
                    above[-1][1:] = address, 1 + total
                else:
                    first = address, total
                if separator:
                    entry, leftmost, count = separator
                    left_count = count - 1
                    above.append([entry, 0, 0])
            if len(groups) == 1:
                index.root, index.levels = address, levels
                return
            entries, (leftmost, left_count) = above, first

    def grouped(self, index, entries):
        """Entries by blocks, each with the one that separates it from the next."""
        groups, group, used, limit = [], [], 0, self.limit()
        for place, item in enumerate(entries):
            size = len(self.packed(index, *item))
            if used + size > limit and place + 1 < len(entries):
                groups.append((group, item))
                group, used, limit = [], 0, self.limit()
            elif used + size > AREA:  # the last one: a block of its own, behind the one before it
                groups.append((group[:-1], group[-1]))
                group = [item]
            else:
                group.append(item)
                used += size
        return groups + [(group, None)]

    @staticmethod
    def packed(index, entry, son, count):
        length = bytes([len(entry.key)]) if index.compact else b""
        return struct.pack(">iiI", son, entry.reference, count) + length + entry.key + entry.extra

    def put_chunk(self, address, information, indexes):
        require(len(indexes) <= SLOTS, f"{len(indexes)} indexes in a chunk")
        records = b""
        for index in indexes:
            self.put_index(index)
            records += struct.pack(">BBBBHHII", index.key_length, index.key_type, index.flags, index.flags,
                                   index.extra, index.levels, index.root, index.keys)
        count = struct.pack(">H", len(indexes))
        self.put(b"*CHK", address, bytes(12) + information.ljust(128, b"\0") + count + records)

    def put_data(self, data, owner):
        """The data in their blocks, and the tree of their addresses; answers what the file says of them."""
        level = []
        for place in range(0, len(data), AREA):
            piece = data[place:place + AREA]
            level.append(self.new_block())
            self.put(b"*DAT", level[-1], struct.pack(">IIHH", 0, place // AREA, len(piece), owner % 65536) + piece)
        count, span, leaves, sons = len(level), 1, None, {}
        while True:
            groups = [level[i:i + ADDRESSES] for i in range(0, len(level), ADDRESSES)] or [[]]
            addresses = [self.new_block() for _ in groups]
            for number, (address, group) in enumerate(zip(addresses, groups)):
                sons[address] = group, span, number * span * ADDRESSES, leaves is None
            leaves = leaves or addresses
            if len(groups) == 1:
                break
            level, span = addresses, span * ADDRESSES
        root = addresses[0]
        self.put_addresses(b"*LSR", root, 0, sons)
        return root, AREA, -1, 0, ADDRESSES * (len(leaves) - 1), count, leaves[-1]

    def put_addresses(self, marker, address, parent, sons):
        group, span, first, is_leaf = sons[address]
        self.put(marker, address, bytes(12) + struct.pack(f">HHIII{len(group)}I", is_leaf, len(group), span, first,
                                                          parent, *group))
        for son in group if not is_leaf else []:
            self.put_addresses(b"*LSA", son, address, sons)

    def write(self, path, files):
        directory = Index(TEXT_NO_CASE, 0, 0 if self.tidy else COUNTED)
        entries = []
        for file in files:
            address = self.new_block()
            when = day_and_time(file.changed)
            information = FILE.pack(file.type, len(file.data), file.kind, *when, *when, 0,
                                    *self.put_data(file.data, address))
            self.put_chunk(address, information, file.indexes)
            name = file.name.encode("mac_roman")
            require(0 < len(name) <= 99, f"the name {file.name} has {len(name)} characters")
            entries.append(Entry(name, address))
        directory.sort(entries)
        directory.check_order()
        self.put_chunk(FIRST_CHUNK, b"", [directory])
        free = -1
        for address in self.free:
            self.put(b"*FRE", address, struct.pack(">i", free))
            free = address
        length = self.end if self.tidy else self.end + 8 * BLOCK  # some are reserved for what comes next
        state = struct.pack(">IiIIII", BLOCK, free, self.end, length, 0, 0)
        state += struct.pack("<I", self.end) + struct.pack(">I", length) + struct.pack("<5I", 0, 1, 0, 0, 0)
        self.put(b"*XJM", 0, bytes(12) + state + state)
        data = b"".join(self.blocks[address] for address in sorted(self.blocks))
        path.write_bytes(data.ljust(length, b"\0"))


def crash(path, shape):
    """Leaves a container as a power cut does amid its work: blocks half written, their pre-images beside it."""
    chance = random.Random(shape)
    data = bytearray(path.read_bytes())
    end, = struct.unpack_from(">I", data, 28)
    saved = []
    for address in chance.sample(range(BLOCK, end, BLOCK), (end // BLOCK) // 2):
        block = data[address:address + BLOCK]
        saved.append(b"%" + block[1:18] + struct.pack(">H", zlib.crc32(block) & 0xFFFF) + block[HEADER:])
        half = chance.randrange(BLOCK)
        data[address + half:address + BLOCK] = chance.randbytes(BLOCK - half)
    struct.pack_into(">iII", data, 24, end, end + BLOCK, end + 4 * BLOCK)  # blocks were freed and added since
    torn = b"%DAT" + chance.randbytes(300)
    path.write_bytes(data + chance.randbytes(3000))
    path.with_name("ß" + path.name).write_bytes(b"".join(saved) + torn)
