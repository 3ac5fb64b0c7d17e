# A server for the tests: server.py ftp|http FOLDER [N]. It writes its port, and with N cuts the N-th file that
# it sends or receives in its middle, and hangs up. The login is "norvo" with "segreta".
import http.server
import sys

kind, folder = sys.argv[1:3]
cut = int(sys.argv[3]) if len(sys.argv) > 3 else 0
files = 0


def is_cut():
    global files
    files += 1
    return files == cut


def serve_http():
    class Handler(http.server.SimpleHTTPRequestHandler):
        def __init__(self, *arguments):
            super().__init__(*arguments, directory=folder)

        def log_message(self, *arguments):
            pass

        def copyfile(self, source, output):
            content = source.read()
            output.write(content[:len(content) // 2] if is_cut() else content)

    with http.server.ThreadingHTTPServer(("127.0.0.1", 0), Handler) as server:
        print(server.server_port, flush=True)
        server.serve_forever()


def serve_ftp():
    import logging
    from pyftpdlib.authorizers import DummyAuthorizer
    from pyftpdlib.handlers import DTPHandler, FTPHandler
    from pyftpdlib.servers import FTPServer

    class Channel(DTPHandler):
        def __init__(self, *arguments):
            super().__init__(*arguments)
            self.cut = None

        def hang_up(self):
            self.close()
            self.cmd_channel.close()

        def is_cut(self):
            if self.cut is None:
                self.cut = is_cut()
            return self.cut

        def push_with_producer(self, producer):  # a file that leaves
            if not self.is_cut():
                return super().push_with_producer(producer)
            content = producer.more()
            self.socket.send(content[:len(content) // 2])
            self.hang_up()

        def handle_read(self):  # one that arrives
            if not self.is_cut():
                return super().handle_read()
            self.file_obj.write(self.recv(1000))
            self.file_obj.close()
            self.hang_up()

        handle_read_event = handle_read

    class Commands(FTPHandler):
        def ftp_NLST(self, path):  # as old servers answer for an empty folder
            if not self.fs.listdir(path):
                return self.respond("550 No files found.")
            return super().ftp_NLST(path)

    users = DummyAuthorizer()
    users.add_user("norvo", "segreta", folder, perm="elradfmwMT")
    Commands.authorizer = users
    Commands.dtp_handler = Channel
    Commands.use_sendfile = False
    logging.disable()
    server = FTPServer(("127.0.0.1", 0), Commands)
    print(server.socket.getsockname()[1], flush=True)
    server.serve_forever()


serve_ftp() if kind == "ftp" else serve_http()
