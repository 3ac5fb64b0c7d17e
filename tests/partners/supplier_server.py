# A supplier's web service for the tests: supplier_server.py FOLDER. It writes its port. In FOLDER lie INDEX, STOCK
# and BACKORDER, its answers about articles in `articles/CODE`, and its `reply` to orders. `mood` may hold error, page,
# nothing or cut. It keeps each request in `asked`, and in `order` what it read of the last one.
import http.server
import os
import sys
from urllib.parse import parse_qs, unquote, urlsplit

folder = sys.argv[1]

records = {
    "ORDERHEADER": (205, [("action", 20, 3), ("customer", 25, 8), ("code", 33, 36), ("number", 69, 13), ("date", 82, 10),
                          ("date2", 92, 10), ("answer", 102, 1), ("notes", 103, 50), ("notes2", 153, 50), ("agent", 203, 2)]),
    "ITEMOUT": (173, [("article", 20, 16), ("quantity", 45, 11), ("currency", 56, 3), ("price", 59, 14),
                      ("description", 73, 40)]),
    "SHIPTO": (312, [("name", 20, 40), ("more", 60, 10), ("address", 70, 40), ("postcode", 120, 5), ("town", 125, 40),
                     ("province", 175, 2), ("telephone", 177, 16), ("fax", 209, 16), ("tax", 225, 16), ("vat", 241, 11),
                     ("mail", 252, 40), ("party", 302, 6)]),
}
records["BILLTO"] = records["SHIPTO"]


def content(name):
    path = os.path.join(folder, name)
    return open(path, "rb").read() if os.path.isfile(path) else None


def read_order(text):
    lines = text.split("\r\n")
    assert lines.pop() == "", "the last record has no end"
    for line in lines:
        kind = line[:20].split(" ")[0]
        length, fields = records[kind]
        assert len(line) == length, f"{kind} of {len(line)} characters"
        rest = list(line)
        rest[:len(kind)] = " " * len(kind)
        for _, place, width in fields:
            rest[place:place + width] = " " * width
        assert not "".join(rest).strip(), f"{kind} has letters between its fields"
        yield kind + ": " + "|".join(f"{name}={line[place:place + width].rstrip()}" for name, place, width in fields)


class Handler(http.server.BaseHTTPRequestHandler):
    def log_message(self, *arguments):
        pass

    def answer(self, status, body, length=None):
        self.send_response(status)
        self.send_header("Content-Length", str(len(body) if length is None else length))
        self.end_headers()
        self.wfile.write(body)

    def found(self):
        address = urlsplit(self.path)
        asked = {name: values[0] for name, values in parse_qs(address.query, True, encoding="mac_roman").items()}
        if address.path == "/jde_interop/upload.asp" and asked["object"] == "ORDERREQUEST":
            with open(os.path.join(folder, "order"), "w") as file:
                file.write("\n".join(read_order(asked["data"])))
            return content("reply")
        if address.path == "/jde_interop/download_backorder.asp":
            return content("BACKORDER") if asked["sec"] == "QZMV" else b"?"
        if address.path == "/jde_interop/downldman.asp":
            return content(asked["object"]) if asked["sec"] == "segreto" else b"?"
        return content("articles/" + unquote(address.path).removeprefix("/disp/"))

    def do_GET(self):
        with open(os.path.join(folder, "asked"), "a") as file:
            file.write(self.path + "\n")
        mood = (content("mood") or b"").decode().strip()
        found = self.found()
        if mood == "error":
            self.answer(500, b"<html>Errore interno</html>")
        elif mood == "page":
            self.answer(200, b"<html>\t<b>Servizio sospeso</b>\t</html>")
        elif mood == "nothing":
            self.answer(200, b"")
        elif found is None:
            self.answer(404, b"<html>Non trovato</html>")
        elif mood == "cut":
            self.answer(200, found[:len(found) // 2], len(found))
        else:
            self.answer(200, found)


with http.server.ThreadingHTTPServer(("127.0.0.1", 0), Handler) as server:
    print(server.server_port, flush=True)
    server.serve_forever()
