// A real FTP or HTTP server on this machine, with a folder of its own.
#pragma once

#include "kt4/transfers/transfers.h"
#include "tests/devices/outside.h"

#include <fstream>

// Makes the parent folders first, since an ofstream creates none. Binary mode keeps line ends as
// given.
inline void write_text(const std::filesystem::path& file, std::string_view text)
{
    std::filesystem::create_directories(file.parent_path());
    std::ofstream(file, std::ios::binary) << text;
}

class FileServer {
public:
    enum class Kind { ftp, http };

    // The `cut`-th file breaks off in its middle.
    explicit FileServer(Kind kind = Kind::ftp, int cut = 0)
        : server("/usr/bin/python3 " + beside_tests("transfers/server.py")
            + (kind == Kind::ftp ? " ftp " : " http ") + scratch.folder.string() + "/files "
            + std::to_string(cut) + " >" + scratch / "port")
    {
        // The port counts as known once its line has ended; read earlier, 2121 might come as 21.
        comes_true([this] { return contents_of(scratch / "port").ends_with('\n'); });
        host = "127.0.0.1:" + contents_of(scratch / "port");
        // Drops the line end that came with the port.
        host.pop_back();
    }

    Kt2InetSession session(TransferKind kind = TransferKind::ftp) const
    {
        return {kind, host, "norvo", "segreta", {}};
    }

private:
    const Scratch scratch;

public:
    // Members are built in this order: scratch, folder, made, then server, so the folder exists
    // before the process that serves it starts.
    const std::filesystem::path folder = scratch.folder / "files";
    std::string host;

private:
    const bool made = std::filesystem::create_directory(folder);
    Server server;
};
