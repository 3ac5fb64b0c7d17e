/*
 * Carries out transfers with two libraries that are loaded at run time and stay loaded. Getting,
 * sending, renaming and listing each build a Connection, add the options of their own and call run
 * once, which performs the transfer and turns libcurl's outcome into a Result; deleting goes
 * through ftplib instead. While run lasts, libcurl calls back into the Connection with pieces of
 * data and with progress. SIGPIPE stays blocked on the transferring thread for that time. A
 * library that can't be used shows up as not_installed.
 */
#include "kt4/transfers/internet.h"

#include "kt4/base/shared_library.h"

#include <algorithm>
#include <csignal>
#include <cstdio>
#include <curl/curl.h>
#include <ftplib.h>
#include <memory>

namespace {

// clang-format off
struct Curl : SharedLibrary {
    // curl_global_init has to come before the first handle. The one object is a static inside a
    // function, so this runs once even when several threads arrive together.
    Curl() : SharedLibrary("libcurl.so.4")
    {
        if (is_whole())
            curl_global_init(CURL_GLOBAL_DEFAULT);
    }
    LIBRARY_CALL(curl_global_init) LIBRARY_CALL(curl_easy_init) LIBRARY_CALL(curl_easy_setopt)
    LIBRARY_CALL(curl_easy_perform) LIBRARY_CALL(curl_easy_getinfo) LIBRARY_CALL(curl_easy_cleanup)
    LIBRARY_CALL(curl_slist_append) LIBRARY_CALL(curl_slist_free_all)
};

struct FtpLibrary : SharedLibrary {
    FtpLibrary() : SharedLibrary("libftp.so.4")
    {
        if (is_whole())
            FtpInit();
    }
    LIBRARY_CALL(FtpInit) LIBRARY_CALL(FtpConnect) LIBRARY_CALL(FtpLogin) LIBRARY_CALL(FtpDelete)
    LIBRARY_CALL(FtpQuit)
};
// clang-format on

// A server that hangs up would end the program by a signal, which these libraries leave to their callers.
class NoBrokenPipe {
public:
    // The mask belongs to the calling thread alone, and a SIGPIPE from writing goes to the thread
    // that wrote, so other threads notice nothing.
    NoBrokenPipe()
    {
        sigemptyset(&pipe);
        sigaddset(&pipe, SIGPIPE);
        pthread_sigmask(SIG_BLOCK, &pipe, &before);
    }
    ~NoBrokenPipe()
    {
        constexpr timespec at_once {};
        // A signal that came meanwhile is still pending, and restoring the mask would deliver it.
        // It is taken off first; the zero time-out ends the loop as soon as none is left.
        while (sigtimedwait(&pipe, nullptr, &at_once) > 0) { }
        pthread_sigmask(SIG_SETMASK, &before, nullptr);
    }
    NoBrokenPipe(const NoBrokenPipe&) = delete;
    NoBrokenPipe& operator=(const NoBrokenPipe&) = delete;

private:
    sigset_t pipe {};
    sigset_t before {};
};

// One connection, and what libcurl calls back for while it lasts.
class Connection {
public:
    Connection(const Kt2InetSession& server, const std::string& escaped_path);
    ~Connection()
    {
        if (handle)
            curl().curl_easy_cleanup(handle);
    }
    Connection(const Connection&) = delete;
    Connection& operator=(const Connection&) = delete;

    // Without a handle this does nothing, so callers needn't test for one: run reports it. The
    // libcurl call takes variable arguments, so a value must already have the type that its option
    // reads, which is why numbers are written as 1L or cast.
    template <class Value> void set(CURLoption option, Value value)
    {
        if (handle)
            curl().curl_easy_setopt(handle, option, value);
    }
    void hand_over(const Transfers::Take& receiver);
    Result run(const std::vector<std::string>& commands = {});  // after the login

private:
    static const Curl& curl()
    {
        static const Curl loaded;
        return loaded;
    }
    static std::size_t take_piece(char* bytes, std::size_t size, std::size_t count, void* connection);
    static int tell(void* connection, curl_off_t down_of, curl_off_t down, curl_off_t up_of, curl_off_t up);
    Result result_of(CURLcode outcome) const;

    // Only referred to, like the receiver below: both must outlive the connection's run.
    const Kt2InetSession& server;
    CURL* const handle;
    const Transfers::Take* take = nullptr;
    // The receiver's last answer; it stays 0 when there is no receiver.
    Result taken = 0;
};

}

static constexpr long connect_seconds = 30;
static constexpr long silent_seconds = 60;  // then the server counts as gone

// Setting bit 0x20 turns a capital into its small letter, so one range serves both: 'A' is 0x41
// and becomes 0x61.
static bool is_plain(unsigned char letter)
{
    return ((letter | 0x20) >= 'a' && (letter | 0x20) <= 'z') || (letter >= '0' && letter <= '9')
        || std::string_view("/-_.~").find(static_cast<char>(letter)) != std::string_view::npos;
}

// The path of an HTTP address may bring a query along, but no fragment; that of a file means each letter as
// it stands.
static std::string escaped(const std::string& path, TransferKind kind)
{
    std::string address;
    for (const char byte : path) {
        // Unsigned, or bytes from 128 on would count as negative and print as more than two
        // digits. A space becomes "%20" for both kinds. '%' becomes "%25" for FTP but stays for
        // HTTP, where the path may already be escaped.
        const auto letter = static_cast<unsigned char>(byte);
        const bool stays
            = kind == TransferKind::http ? letter > ' ' && letter < 127 && letter != '#' : is_plain(letter);
        char code[4];
        std::snprintf(code, sizeof code, "%%%02X", letter);
        address += stays ? std::string(1, byte) : code;
    }
    return address;
}

Connection::Connection(const Kt2InetSession& server, const std::string& path)
    : server(server)
    , handle(curl().is_whole() ? curl().curl_easy_init() : nullptr)
{
    const bool is_ftp = server.kind == TransferKind::ftp;
    const std::string address
        = (is_ftp ? "ftp://" + server.host + '/' : "http://" + server.host) + escaped(path, server.kind);
    set(CURLOPT_URL, address.c_str());
    set(CURLOPT_PROTOCOLS_STR, is_ftp ? "ftp" : "http");
    set(CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    set(CURLOPT_FOLLOWLOCATION, 1L);
    set(CURLOPT_MAXREDIRS, 10L);
    set(CURLOPT_FAILONERROR, 1L);
    set(CURLOPT_FTP_FILEMETHOD, static_cast<long>(CURLFTPMETHOD_NOCWD));
    set(CURLOPT_NOSIGNAL, 1L);
    set(CURLOPT_CONNECTTIMEOUT, connect_seconds);
    set(CURLOPT_LOW_SPEED_LIMIT, 1L);
    set(CURLOPT_LOW_SPEED_TIME, silent_seconds);
    set(CURLOPT_SERVER_RESPONSE_TIMEOUT, silent_seconds);
    // A password without a name still needs a name to go with it. With neither, libcurl logs in to
    // FTP as anonymous by itself.
    if (!server.user.empty())
        set(CURLOPT_USERNAME, server.user.c_str());
    else if (!server.password.empty())
        set(CURLOPT_USERNAME, "anonymous");
    if (!server.password.empty())
        set(CURLOPT_PASSWORD, server.password.c_str());
    set(CURLOPT_XFERINFOFUNCTION, &Connection::tell);
    set(CURLOPT_XFERINFODATA, this);
    set(CURLOPT_NOPROGRESS, 0L);
}

// An answer other than 0 makes libcurl give up with CURLE_ABORTED_BY_CALLBACK, which result_of
// turns into stopped_by_caller. Adding both directions lets one procedure serve getting and
// sending.
int Connection::tell(void* connection, curl_off_t down_of, curl_off_t down, curl_off_t up_of, curl_off_t up)
{
    const CopyProgress& progress = static_cast<Connection*>(connection)->server.progress;
    return progress && progress(down + up, down_of + up_of);
}

// libcurl would report a refused piece merely as a write error, so the receiver's answer is kept
// here and run prefers it to the outcome.
std::size_t Connection::take_piece(char* bytes, std::size_t size, std::size_t count, void* connection)
{
    auto& self = *static_cast<Connection*>(connection);
    self.taken = (*self.take)(std::as_bytes(std::span(bytes, size * count)));
    return self.taken.ok() ? size * count : CURL_WRITEFUNC_ERROR;
}

void Connection::hand_over(const Transfers::Take& receiver)
{
    take = &receiver;
    set(CURLOPT_WRITEFUNCTION, &Connection::take_piece);
    set(CURLOPT_WRITEDATA, this);
}

Result Connection::result_of(CURLcode outcome) const
{
    // Stays 0 when the server never answered with a code.
    long answer = 0;
    curl().curl_easy_getinfo(handle, CURLINFO_RESPONSE_CODE, &answer);
    switch (outcome) {
    case CURLE_OK:
        return 0;
    case CURLE_ABORTED_BY_CALLBACK:
        return stopped_by_caller;
    case CURLE_REMOTE_FILE_NOT_FOUND:
        return file_error::not_found;
    case CURLE_LOGIN_DENIED:
        return transfer_error::login_refused;
    // CURLOPT_FAILONERROR brings statuses from 400 on here: 404 is a missing file, 403 a refused
    // login, 500 simply refused.
    case CURLE_HTTP_RETURNED_ERROR:
        return answer == 404 || answer == 410 ? file_error::not_found
            : answer == 401 || answer == 403  ? transfer_error::login_refused
                                              : transfer_error::refused;
    case CURLE_URL_MALFORMAT:
    case CURLE_COULDNT_RESOLVE_HOST:
    case CURLE_COULDNT_CONNECT:
    case CURLE_FTP_WEIRD_SERVER_REPLY:
        return transfer_error::no_connection;
    // libcurl has one code for a connection that never came about and for a server that fell
    // silent later. The connect time tells them apart: it is 0 until the connection stands.
    case CURLE_OPERATION_TIMEDOUT: {
        curl_off_t connected_after = 0;
        curl().curl_easy_getinfo(handle, CURLINFO_CONNECT_TIME_T, &connected_after);
        return connected_after > 0 ? transfer_error::broken_off : transfer_error::no_connection;
    }
    // 550 is the FTP reply for a file that is unavailable.
    case CURLE_FTP_COULDNT_RETR_FILE:
        return answer == 550 ? file_error::not_found : transfer_error::refused;
    case CURLE_REMOTE_ACCESS_DENIED:
    case CURLE_UPLOAD_FAILED:
    case CURLE_QUOTE_ERROR:
    case CURLE_REMOTE_DISK_FULL:
    case CURLE_REMOTE_FILE_EXISTS:
    case CURLE_TOO_MANY_REDIRECTS:
    case CURLE_UNSUPPORTED_PROTOCOL:
        return transfer_error::refused;
    default:
        return transfer_error::broken_off;
    }
}

Result Connection::run(const std::vector<std::string>& commands)
{
    if (!handle)
        return transfer_error::not_installed;
    curl_slist* list = nullptr;
    for (const std::string& command : commands)
        list = curl().curl_slist_append(list, command.c_str());
    // libcurl keeps only the pointer to this list, so it must live until the transfer is over.
    // Without commands it is null, which means none.
    const std::unique_ptr<curl_slist, decltype(curl().curl_slist_free_all)> held(
        list, curl().curl_slist_free_all);
    set(CURLOPT_QUOTE, list);
    const NoBrokenPipe quiet;
    const CURLcode outcome = curl().curl_easy_perform(handle);
    return taken.ok() ? result_of(outcome) : taken;
}

Result Internet::get(const Kt2InetSession& server, const std::string& path, const Take& take)
{
    Connection connection(server, path);
    connection.hand_over(take);
    return connection.run();
}

Result Internet::put(const Kt2InetSession& server, const FileSpec& file, const std::string& path)
{
    FAFileHandle source;
    // Opened before connecting, so a file that can't be read costs no visit to the server.
    if (const Result opened = FAOpen(source, file, file_mode::read); !opened.ok())
        return opened;
    Connection connection(server, path);
    connection.set(CURLOPT_UPLOAD, 1L);
    // No read function is set, so libcurl uses fread on this stream.
    connection.set(CURLOPT_READDATA, source.stream.get());
    connection.set(CURLOPT_INFILESIZE_LARGE, static_cast<curl_off_t>(FAGetEof(source)));
    return connection.run();
}

Result Internet::rename(const Kt2InetSession& server, const std::string& from, const std::string& to)
{
    Connection connection(server, "");
    // With an empty path libcurl would list the login folder; without a body only the commands are
    // sent. RNFR must come directly before RNTO.
    connection.set(CURLOPT_NOBODY, 1L);
    return connection.run({"RNFR " + from, "RNTO " + to});
}

Result Internet::names(
    const Kt2InetSession& server, const std::string& folder, std::vector<std::string>& names)
{
    std::string list;
    const Take take = [&](std::span<const std::byte> piece) {
        list.append(reinterpret_cast<const char*>(piece.data()), piece.size());
        return Result {0};
    };
    // The slash at the end makes libcurl list a folder instead of fetching a file: "in" becomes
    // "in/". An empty name stays empty and means the login folder.
    Connection connection(server, folder.empty() || folder.ends_with('/') ? folder : folder + '/');
    // Asked from within the folder, servers answer bare names.
    connection.set(CURLOPT_FTP_FILEMETHOD, static_cast<long>(CURLFTPMETHOD_SINGLECWD));
    connection.set(CURLOPT_DIRLISTONLY, 1L);
    connection.hand_over(take);
    // Some servers find no file in an empty folder. One that isn't there can't be entered.
    if (const Result read = connection.run(); !read.ok() && read != file_error::not_found)
        return read;
    for (std::string_view rest = list; !rest.empty();) {
        const std::string_view line = rest.substr(0, rest.find('\n'));
        // The last line may lack its line end, so no more is removed than is left.
        rest.remove_prefix(std::min(rest.size(), line.size() + 1));
        // Without a slash rfind gives npos, and adding 1 makes that 0: the whole line.
        // "in/a.txt\r" gives "a.txt", the '\r' going below.
        const std::string_view name = line.substr(line.rfind('/') + 1);
        names.emplace_back(name.substr(0, name.find('\r')));
    }
    return 0;
}

// ---- Deleting

Result Internet::remove(const Kt2InetSession& server, const std::string& path)
{
    static const FtpLibrary library;
    if (!library.is_whole())
        return transfer_error::not_installed;
    const NoBrokenPipe quiet;
    netbuf* opened = nullptr;
    if (!library.FtpConnect(server.host.c_str(), &opened))
        return transfer_error::no_connection;
    // Closes the connection on each way out from here, a refused login included.
    const std::unique_ptr<netbuf, decltype(library.FtpQuit)> connection(opened, library.FtpQuit);
    const char* const user = server.user.empty() ? "anonymous" : server.user.c_str();
    if (!library.FtpLogin(user, server.password.c_str(), opened))
        return transfer_error::login_refused;
    return library.FtpDelete(path.c_str(), opened) ? 0 : transfer_error::refused;
}
