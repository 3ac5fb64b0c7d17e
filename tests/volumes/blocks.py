"""The blocks of index files and containers: 1024 bytes each, with trees of keys and of data in them.

Whatever stands where it shouldn't is a Fault that names its block. What a crash left is read as it was at the last
sync point; no file is ever changed.
"""
import struct
import zlib
from collections import namedtuple
from functools import cmp_to_key

BLOCK = 1024
HEADER = 20
AREA = BLOCK - HEADER  # of entries, or of data
FIRST_CHUNK = 1024
SLOTS = 24  # indexes of a chunk
ADDRESSES = 247  # in a block of addresses
LARGEST_ENTRY = 112
TEXT, TEXT_NO_CASE = 4, 5  # key types with a length of their own
DUPLICATES, COUNTED = 1, 8  # flags of an index
NO_EXTRA = 255
MARKERS = (b"*XJM", b"*CLU", b"*CHK", b"*FRE", b"*NUL", b"*BRO", b"*BTR", b"*LSR", b"*LSA", b"*DAT")


class Fault(Exception):
    pass


def require(condition, message):
    if not condition:
        raise Fault(message)


def code(number):
    return number.to_bytes(4, "big").decode("mac_roman")


def code_number(text):
    return int.from_bytes(text.encode("mac_roman"), "big")


# --- Keys ---

Entry = namedtuple("Entry", "key reference extra", defaults=[b""])


def sign(a, b):
    return (a > b) - (a < b)


def lower(text):
    return bytes(c + 32 if 65 <= c <= 90 else c for c in text)


def digits(text):
    run = 0
    while run < len(text) and 48 <= text[run] <= 57:
        run += 1
    return run


def by_sign_bit(a, b):
    if (a[0] ^ b[0]) & 0x80:
        return sign(a[0], b[0])
    return sign(b, a) if a[0] & 0x80 else sign(a, b)


def by_document(a, b):
    """Six characters of series, two of the year, then a number with what follows it."""
    a, b = lower(a[:18]), lower(b[:18])
    if a[:6] != b[:6]:
        return sign(a[:6], b[:6])
    years = [10 * (key[6] - 48) + key[7] - 48 for key in (a, b)]
    years = [year + 100 if year <= 31 else year for year in years]
    if years[0] != years[1]:
        return sign(*years)
    a, b = a[8:], b[8:]
    runs = digits(a), digits(b)
    if 0 in runs:
        return sign(a, b)
    rest = len(a) - max(runs)
    return (sign(int(a[: runs[0]]), int(b[: runs[1]]))
            or sign(a[runs[0]:][:rest], b[runs[1]:][:rest])
            or sign(*runs))


def by_number(a, b):
    """The number in front decides, its written form after it; what follows it never does."""
    runs = digits(a), digits(b)
    if 0 in runs:
        return sign(a, b)
    numbers = [(int(key[:run]) + 2**31) % 2**32 - 2**31 for key, run in zip((a, b), runs)]
    return sign(*numbers) or sign(a[: runs[0]], b[: runs[0]]) or sign(max(runs), runs[0])


ORDERS = {
    1: by_sign_bit,
    3: lambda a, b: sign(lower(a), lower(b)),
    5: lambda a, b: sign(lower(a), lower(b)),
    6: by_sign_bit,
    7: by_document,
    8: by_number,
}


class Index:
    """What a chunk says of an index, and its entries."""

    def __init__(self, key_type, key_length, flags, extra=0, levels=1, root=0, keys=0):
        self.key_type, self.key_length, self.flags, self.extra = key_type, key_length, flags, extra
        self.levels, self.root, self.keys = levels, root, keys
        self.entries = []
        self.compact = key_type in (TEXT, TEXT_NO_CASE)
        self.extra_length = 0 if extra == NO_EXTRA else extra

    def order(self, a, b):
        return ORDERS.get(self.key_type, sign)(a.key, b.key) or sign(a.reference, b.reference)

    def sort(self, entries):
        self.entries = sorted(entries, key=cmp_to_key(self.order))
        self.keys = len(self.entries)

    def check_order(self):
        for before, after in zip(self.entries, self.entries[1:]):
            compare = ORDERS.get(self.key_type, sign)
            # Keys with a leading number compare differently from either side.
            rising = compare(before.key, after.key) < 0 or compare(after.key, before.key) > 0
            equal = self.flags & DUPLICATES and compare(before.key, after.key) == 0
            require(rising or equal and before.reference < after.reference,
                    f"key {after.key} of {after.reference} stands after {before.key} of {before.reference}")

    def split(self, block, place):
        """The entry at a place of a block, and the place after it."""
        length = block[place + 12] if self.compact else self.key_length
        start = place + 12 + self.compact
        end = start + length
        return Entry(block[start:end], 0, block[end:end + self.extra_length]), end + self.extra_length


# --- What a crash left ---

def saved_block(record):
    """The block that a pre-image holds, or None when the record isn't whole."""
    if len(record) < BLOCK or record[:1] != b"%" or b"*" + record[1:4] not in MARKERS:
        return None
    check, = struct.unpack_from(">H", record, 18)
    # The check word replaced the owner's low half in a block of data, and zero in any other.
    for owner in range(0, 0x10000 if record[1:4] == b"DAT" else 1, BLOCK):
        block = b"*" + record[1:18] + struct.pack(">H", owner) + record[HEADER:]
        if zlib.crc32(block) & 0xFFFF == check:
            return block
    return None


def recovered(data, pre_images):
    """The file as it was at its last sync point."""
    saved = [saved_block(pre_images[place:place + BLOCK]) for place in range(0, len(pre_images), BLOCK)]
    while saved and saved[-1] is None:
        saved.pop()
    require(None not in saved, "a damaged pre-image stands before a good one")
    data = bytearray(data)
    for block in reversed(saved):
        address, = struct.unpack_from(">I", block, 4)
        require(address % BLOCK == 0 and address <= len(data), f"a pre-image belongs at {address}")
        data[address:address + BLOCK] = block
    length, = struct.unpack_from(">I", data, 100)
    if length:
        del data[length:]
        data[20:72] = data[72:124]
    return bytes(data)


# --- Blocks ---

class Blocks:
    """An index file or a container. Each block is claimed by whatever it belongs to, and by that alone."""

    def __init__(self, path):
        self.data = path.read_bytes()
        self.claimed = {}
        pre_images = path.with_name("ß" + path.name)
        require(len(self.data) >= 2 * BLOCK, "shorter than two blocks")
        if pre_images.exists():
            self.data = recovered(self.data, pre_images.read_bytes())
        self.is_container = self.data[:4] == b"*XJM"
        self.size, self.free, self.end, self.reserved = struct.unpack_from(">IiII", self.data, 20)
        require(self.size == BLOCK and self.end % BLOCK == 0, f"blocks of {self.size} bytes up to {self.end}")
        require(2 * BLOCK <= self.end <= len(self.data), f"blocks up to {self.end} in {len(self.data)} bytes")
        block = self.claim(0, b"*XJM" if self.is_container else b"*CLU", "its information")
        require(not any(block[8:HEADER]) and not any(block[124:]), "there is more than information in block 0")

    def claim(self, address, marker, owner):
        require(address % BLOCK == 0 and 0 <= address < self.end, f"{owner}: no block can be at {address}")
        require(address not in self.claimed, f"{owner}: block {address} is also of {self.claimed.get(address)}")
        self.claimed[address] = owner
        block = self.data[address:address + BLOCK]
        own, = struct.unpack_from(">I", block, 4)
        require(block[:4] == marker, f"{owner}: block {address} is {block[:4]}, not {marker}")
        require(own == address, f"{owner}: block {address} says that it is {own}")
        return block

    def chunk(self, address, owner):
        """The owner's 128 bytes, and the indexes by their number."""
        block = self.claim(address, b"*CHK", owner)
        count, = struct.unpack_from(">H", block, 148)
        require(not any(block[8:HEADER]) and not any(block[534:]), f"{owner}: there is more in its chunk {address}")
        indexes = {}
        for number in range(SLOTS):
            # Only as many records as there are indexes were turned around, whichever slots they are in.
            form = ">BBBxHHII" if number < count else "<BBBxHHII"
            length, key_type, flags, extra, levels, root, keys = struct.unpack_from(form, block, 150 + 16 * number)
            if root:
                indexes[number] = Index(key_type, length, flags, extra, levels, root, keys)
        require(len(indexes) == count, f"{owner}: {len(indexes)} indexes, not {count}")
        for number, index in indexes.items():
            self.read_index(index, f"{owner}, index {number}")
        return block[HEADER:HEADER + 128], indexes

    def read_index(self, index, owner):
        require(1 <= index.levels <= 32, f"{owner}: {index.levels} levels")
        keys = self.read_keys(index, index.root, 1, owner)
        require(keys == index.keys, f"{owner}: {keys} keys, not {index.keys}")
        try:
            index.check_order()
        except Fault as fault:
            raise Fault(f"{owner}: {fault}") from None

    def read_keys(self, index, address, level, owner):
        """Adds the keys below a block in their order, and counts them."""
        block = self.claim(address, b"*BRO" if level == 1 else b"*BTR", owner)
        where = f"{owner}: block {address}"
        counted = index.flags & COUNTED
        leftmost, left_count, used, rest = struct.unpack_from(">iIHH", block, 8)
        require(used <= AREA and rest == 0, f"{where} uses {used} bytes")

        def below(son):
            require((son == -1) == (level == index.levels), f"{where} has the son {son} on level {level}")
            return 0 if son == -1 else self.read_keys(index, son, level + 1, owner)

        total = below(leftmost)
        require(not counted or left_count == total, f"{where} counts {left_count} keys on its left, not {total}")
        place, end = HEADER, HEADER + used
        while place < end:
            son, reference, count = struct.unpack_from(">iiI", block, place)
            entry, after = index.split(block, place)
            require(after <= end and after - place <= LARGEST_ENTRY, f"{where}: its entry at {place} is too long")
            index.entries.append(entry._replace(reference=reference))
            keys = 1 + below(son)
            require(not counted or count == keys, f"{where} counts {count} keys at {place}, not {keys}")
            total += keys
            place = after
        return total

    def check_free(self):
        """Every block is free, or belongs to something."""
        address = self.free
        while address != -1:
            address, = struct.unpack_from(">i", self.claim(address, b"*FRE", "the free blocks"), 8)
        lost = [address for address in range(0, self.end, BLOCK) if address not in self.claimed]
        require(not lost, f"{len(lost)} blocks belong to nothing, the first at {lost[:1]}")
