"""Transaction logs: a head, entries that point back to the one before, and a stopper behind the last."""
import struct
import zlib
from collections import namedtuple

from blocks import code, code_number, require

HEAD, ENTRY = 104, 36
HEAD_FORM, ENTRY_FORM = ">III6s6sI64sIII", ">III6sHIIII"
MOMENT = struct.pack("<HI", 46000, 43_200_000)

LogEntry = namedtuple("LogEntry", "place operation transaction kind value data")


def checked(data, place, form):
    """The numbers of a head. Its check was made while all but the times lay the other way round, the marker too."""
    size = struct.calcsize(form)
    head = data[place:place + size]
    require(len(head) == size, f"the log ends at {len(data)}, amid the head at {place}")
    fields = struct.unpack(form, head)
    check = zlib.crc32(struct.pack(form.replace(">", "<"), *fields)[:-4])
    require(check == fields[-1], f"the check of the head at {place} is {check}, not {fields[-1]}")
    return fields


def sealed(form, *fields):
    check = zlib.crc32(struct.pack(form.replace(">", "<")[:-1], *fields))
    return struct.pack(form, *fields, check)


def pack(log):
    """A log of these entries, wherever they were before."""
    data, place, before = b"", HEAD, 0
    for entry in log:
        data += sealed(ENTRY_FORM, code_number("#ENT"), place - before, ENTRY + len(entry.data), MOMENT,
                       entry.operation, entry.transaction, code_number(entry.kind), entry.value) + entry.data
        place, before = HEAD + len(data), place
    stopper = sealed(ENTRY_FORM, code_number("#STP"), place - before, 0, MOMENT, 0, 0, 0, 0)
    head = sealed(HEAD_FORM, code_number("#LOG"), 0, 0, MOMENT, MOMENT, code_number("FILS"), b"", before, place)
    return head + data + stopper


def entries(data):
    marker, _, changed, _, _, _, _, last, end, _ = checked(data, 0, HEAD_FORM)
    require(code(marker) == "#LOG", "no log")
    require(len(data) == end + ENTRY, f"the log has {len(data)} bytes, and its end at {end}")
    require(not changed >> 31, "the log wasn't closed")
    place, before = HEAD, 0
    while True:
        marker, back, length, _, operation, transaction, kind, value, _ = checked(data, place, ENTRY_FORM)
        require(back == place - before, f"the entry at {place} points back by {back}, not {place - before}")
        if code(marker) == "#STP":
            require((place, before) == (end, last), f"it ends at {place} after {before}, not at {end} after {last}")
            return
        require(code(marker) in ("#ENT", "=ENT") and length >= ENTRY, f"no entry at {place}")
        yield LogEntry(place, operation, transaction, code(kind), value, data[place + ENTRY:place + length])
        place, before = place + length, place
