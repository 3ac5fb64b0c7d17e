// Whole files from and to servers, by FTP and HTTP.
//
//     Kt2InetRecord internet;
//     Kt2InetSession server;
//     ignore(Kt2INETOpen(internet), "it can't fail");
//     Result got = Kt2INET_FTPStart(internet, server, "ftp.example.it", user, password);
//     if (got.ok())
//         got = Kt2INET_FTPGetFileEx(server, "in/listino.txt", folder);
//
// Each call connects, answers when its transfer has ended, and may run on any thread. A file arrives whole or
// not at all: what had its name stays until then. Names and passwords go to the server alone, never into an
// address or a log.
#pragma once

#include "kt4/base/error.h"
#include "kt4/files/file.h"

#include <cstddef>
#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// A file that the server doesn't have is file_error::not_found; stopped by the progress procedure it is
// stopped_by_caller. These have words for the person who reads them.
namespace transfer_error {
inline constexpr std::int32_t login_refused = -5001;
inline constexpr std::int32_t no_connection = -5002;
inline constexpr std::int32_t refused = -5003;        // the server doesn't do this, or has no room
inline constexpr std::int32_t broken_off = -5004;     // nothing of it stays here; the server may have a part
inline constexpr std::int32_t not_installed = -5005;  // libcurl or ftplib
}

struct Kt2InetRecord {
    bool open = false;
    CopyProgress progress;  // told on the thread that transfers, some times a second also while nothing comes
};

enum class TransferKind { ftp, http };

struct Kt2InetSession {
    TransferKind kind = TransferKind::ftp;
    std::string host;  // "ftp.example.it" or "ftp.example.it:2121"
    std::string user;  // empty: anonymous
    std::string password;
    CopyProgress progress;
};

Result Kt2INETOpen(Kt2InetRecord& internet, CopyProgress progress = {});
// not_found when the record was never opened.
Result Kt2INET_FTPStart(const Kt2InetRecord& internet, Kt2InetSession& server, std::string_view host,
    std::string_view user = {}, std::string_view password = {});
Result Kt2INET_HTTPStart(const Kt2InetRecord& internet, Kt2InetSession& server, std::string_view host,
    std::string_view user = {}, std::string_view password = {});

// Into a folder that exists, under that name or the one that it has on the server.
Result Kt2INET_FTPGetFileEx(const Kt2InetSession& server, std::string_view path, const FileSpec& folder,
    std::string_view local_name = {});
// In place of a file that exists; file_error::not_found, without asking the server, when it doesn't.
Result Kt2INET_FTPGetFile(const Kt2InetSession& server, std::string_view path, const FileSpec& file);
// An empty path, or one that ends with '/', is a folder: the file keeps its name there.
Result Kt2INET_FTPPutFile(const Kt2InetSession& server, const FileSpec& file, std::string_view path);
Result Kt2INET_FTPDeleteFile(const Kt2InetSession& server, std::string_view path);

// An error page of the server is an error, never a file. Into a folder it goes under the address's name.
// `flags`: file_mode::replace_old, or an existing file answers file_error::exists.
Result Kt2INET_HTTPGetFile(
    const Kt2InetSession& server, std::string_view path, const FileSpec& file, int flags = 0);
Result Kt2INET_HTTPGetData(const Kt2InetSession& server, std::string_view path, std::vector<std::byte>& data);

// What carries the files: the internet, unless a test installs its own. Paths have passed for sound: one
// line each, never empty.
class Transfers {
public:
    virtual ~Transfers() = default;
    // Hands over piece after piece; a negative answer ends it and is its result.
    using Take = std::function<Result(std::span<const std::byte>)>;
    virtual Result get(const Kt2InetSession& server, const std::string& path, const Take& take) = 0;
    virtual Result put(const Kt2InetSession& server, const FileSpec& file, const std::string& path) = 0;
    virtual Result rename(const Kt2InetSession& server, const std::string& from, const std::string& to) = 0;
    virtual Result remove(const Kt2InetSession& server, const std::string& path) = 0;
    // Those of a folder, "in/" or "" for the first one, without their path.
    virtual Result names(
        const Kt2InetSession& server, const std::string& folder, std::vector<std::string>& names)
        = 0;
};

Transfers& transfers();
void install_transfers(Transfers* other);  // none = the internet

// ---- Beyond the calls above, for FTP

// Under another name until it is whole, so that nobody fetches a part of it. A file of that name is replaced.
Result put_whole_file(const Kt2InetSession& server, const FileSpec& file, std::string_view path);
Result rename_on_server(const Kt2InetSession& server, std::string_view from, std::string_view to);
Result is_on_server(const Kt2InetSession& server, std::string_view path);  // 1 or 0; it must be readable
Result names_on_server(
    const Kt2InetSession& server, std::string_view folder, std::vector<std::string>& names);
