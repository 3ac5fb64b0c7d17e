"""Backups: a head of 124 bytes, then the saved file as deflate streams, one after another."""
import struct
import zlib

from blocks import require

# The kind; our mark, the file's check and length, the archive's identity; the file's name, length, type and creator.
HEAD = struct.Struct(">4s4x4sIIq2x4x64s8xI4x4s4s2x")


def inflate(data):
    seal = None
    if data[:4] == b"BKUP":
        require(len(data) >= HEAD.size, "its head is cut off")
        seal = HEAD.unpack_from(data)
        data = data[HEAD.size:]
    saved = []
    while data:
        stream = zlib.decompressobj(wbits=-15)
        try:
            saved.append(stream.decompress(data))
        except zlib.error as error:
            require(False, f"stream {len(saved)}: {error}")
        require(stream.eof, f"stream {len(saved)} is cut off")
        data = stream.unused_data
    saved = b"".join(saved)
    if seal and seal[1] == b"Nrv1":
        found = zlib.crc32(saved), len(saved) % 2**32
        require(found == seal[2:4], f"its check and length are {found}, not {seal[2:4]}")
    return saved


def deflate(name, data, piece=1 << 20):
    """As earlier programs did: nothing in the head can tell whether all is there."""
    head = HEAD.pack(b"BKUP", bytes(4), 0, 0, 0, name.encode()[:63], len(data), b"NORV", b"NORS")
    streams = []
    for start in range(0, len(data) or 1, piece):
        stream = zlib.compressobj(wbits=-15)
        streams.append(stream.compress(data[start:start + piece]) + stream.flush())
    return head + b"".join(streams)
