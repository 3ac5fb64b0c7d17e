/*
 * Checks what callers pass, brings paths into the form their protocol wants and hands the work to
 * the Transfers in use. A session is a plain value: starting one contacts nobody, and it carries
 * the progress procedure of the record it was started from. FTP paths lose a leading slash and
 * HTTP paths gain one before they are checked. Files that are fetched grow in a NewFile, which
 * takes its place only after the transfer has succeeded.
 */
#include "kt4/transfers/transfers.h"

#include "kt4/files/replace.h"
#include "kt4/transfers/internet.h"

#include <algorithm>

// Not owned: whoever installs an object keeps it alive while it is in use.
static Transfers* installed = nullptr;

Transfers& transfers()
{
    static Internet internet;
    return installed ? *installed : internet;
}

void install_transfers(Transfers* other)
{
    installed = other;
}

Result Kt2INETOpen(Kt2InetRecord& internet, CopyProgress progress)
{
    internet = {true, std::move(progress)};
    return 0;
}

// The callers leave the progress of `wanted` empty, and it is filled in here from the record as a
// copy. When the record isn't open, `server` stays as it was.
static Result start(const Kt2InetRecord& internet, Kt2InetSession& server, Kt2InetSession wanted)
{
    if (!internet.open)
        return not_found;
    server = std::move(wanted);
    server.progress = internet.progress;
    return 0;
}

Result Kt2INET_FTPStart(const Kt2InetRecord& internet, Kt2InetSession& server, std::string_view host,
    std::string_view user, std::string_view password)
{
    return start(internet, server,
        {TransferKind::ftp, std::string(host), std::string(user), std::string(password), {}});
}

Result Kt2INET_HTTPStart(const Kt2InetRecord& internet, Kt2InetSession& server, std::string_view host,
    std::string_view user, std::string_view password)
{
    return start(internet, server,
        {TransferKind::http, std::string(host), std::string(user), std::string(password), {}});
}

// A line end would begin another command to the server.
static bool is_one_line(std::string_view text)
{
    // Taken as unsigned, so that letters from 128 on pass and don't count as negative control
    // characters.
    return std::ranges::none_of(text, [](unsigned char letter) { return letter < ' ' || letter == 127; });
}

// The session is judged before the path, so when both are bad the answer is no_connection. An
// empty user or password passes.
static Result check(const Kt2InetSession& server, std::string_view path)
{
    const bool sound = !server.host.empty() && is_one_line(server.host) && is_one_line(server.user)
        && is_one_line(server.password);
    return !sound                            ? transfer_error::no_connection
        : path.empty() || !is_one_line(path) ? file_error::bad_name
                                             : 0;
}

// As an address has it: "/in/a.txt" and "in/a.txt" are the same file, below the folder of the login.
static std::string below_login(std::string_view path)
{
    return std::string(path.starts_with('/') ? path.substr(1) : path);
}

// The path must already have been through below_login or from_root. Each step runs only when the
// one before went well, and a piece that can't be written ends the transfer with that error. Only
// a complete file reaches take_place.
static Result get_file(const Kt2InetSession& server, std::string_view path, const FileSpec& file)
{
    NewFile arriving;
    Result result = check(server, path);
    if (result.ok())
        result = arriving.create(file);
    if (result.ok())
        result = transfers().get(server, std::string(path),
            [&](std::span<const std::byte> piece) { return arriving.append(piece); });
    return result.ok() ? arriving.take_place() : result;
}

// What came from a server must not lead out of the folder.
static Result name_within(FileSpec& file, const FileSpec& folder, std::string_view name)
{
    FileSpec within;
    if (const Result found = FAFindDirectory(folder, &within); !found.ok())
        return found;
    // A path that ends with '/' leaves an empty name, which is refused here too.
    const bool leads_elsewhere = name.empty() || name == "." || name == "..";
    return leads_elsewhere ? Result {file_error::bad_name} : FASetFileSpec(file, within, name);
}

// ---- FTP

Result Kt2INET_FTPGetFileEx(
    const Kt2InetSession& server, std::string_view path, const FileSpec& folder, std::string_view local_name)
{
    FileSpec file;
    // "in/listino.txt" gives "listino.txt"; a path without a slash is taken whole, since npos + 1
    // is 0.
    const Result named
        = name_within(file, folder, local_name.empty() ? path.substr(path.rfind('/') + 1) : local_name);
    return named.ok() ? get_file(server, below_login(path), file) : named;
}

Result Kt2INET_FTPGetFile(const Kt2InetSession& server, std::string_view path, const FileSpec& file)
{
    // 1 stands for a file; a folder gives 2 and so counts as not found here.
    return FAFileExists(file) == 1 ? get_file(server, below_login(path), as_on_disk(file))
                                   : Result {file_error::not_found};
}

Result Kt2INET_FTPPutFile(const Kt2InetSession& server, const FileSpec& file, std::string_view path)
{
    if (FAFileExists(file) != 1)
        return file_error::not_found;
    // For a file "a.txt", "/" and "" become "a.txt", and "in/" becomes "in/a.txt". The check comes
    // afterwards, or it would refuse the empty path.
    std::string there = below_login(path);
    if (there.empty() || there.ends_with('/'))
        there += FAGetFileName(file);
    const Result sound = check(server, there);
    return sound.ok() ? transfers().put(server, as_on_disk(file), there) : sound;
}

Result Kt2INET_FTPDeleteFile(const Kt2InetSession& server, std::string_view path)
{
    const std::string there = below_login(path);
    const Result sound = check(server, there);
    return sound.ok() ? transfers().remove(server, there) : sound;
}

Result rename_on_server(const Kt2InetSession& server, std::string_view from, std::string_view to)
{
    // Both names are checked before the server hears of either.
    Result sound = check(server, below_login(from));
    if (sound.ok())
        sound = check(server, below_login(to));
    return sound.ok() ? transfers().rename(server, below_login(from), below_login(to)) : sound;
}

Result put_whole_file(const Kt2InetSession& server, const FileSpec& file, std::string_view path)
{
    // "in/a.txt" grows as "in/a.txt.part". If sending fails, the file that has the name hasn't
    // been touched.
    const std::string growing = std::string(path) + ".part";
    if (const Result sent = Kt2INET_FTPPutFile(server, file, growing); !sent.ok())
        return sent;
    const Result renamed = rename_on_server(server, growing, path);
    // Only a refusal can mean that the old file is in the way. After a lost connection or a
    // refused login nothing may be deleted.
    if (renamed != transfer_error::refused)
        return renamed;
    // Deleting is left until here because the new file is already whole on the server. Between
    // this and the second renaming, no file has the name.
    const Result made_room = Kt2INET_FTPDeleteFile(server, path);  // some servers replace no file
    return made_room.ok() ? rename_on_server(server, growing, path) : made_room;
}

Result is_on_server(const Kt2InetSession& server, std::string_view path)
{
    const std::string there = below_login(path);
    Result found = check(server, there);
    // The file is read to its end and each piece dropped, so the question costs as much as
    // fetching it. Only not_found becomes 0; other errors are passed on.
    if (found.ok())
        found = transfers().get(server, there, [](std::span<const std::byte>) { return Result {0}; });
    return found.ok() ? Result {1} : found == file_error::not_found ? Result {0} : found;
}

Result names_on_server(const Kt2InetSession& server, std::string_view folder, std::vector<std::string>& names)
{
    const std::string there = below_login(folder);
    // The slash is added for the check alone: the login folder is an empty name, which would
    // otherwise be refused.
    const Result sound = check(server, there + '/');
    return sound.ok() ? transfers().names(server, there, names) : sound;
}

// ---- HTTP

static std::string from_root(std::string_view path)
{
    return (path.starts_with('/') ? "" : "/") + std::string(path);
}

Result Kt2INET_HTTPGetFile(
    const Kt2InetSession& server, std::string_view path, const FileSpec& file, int flags)
{
    FileSpec place = as_on_disk(file);
    if (FAFileExists(file) == 2) {  // a folder: the file keeps the name that it has in the address
        // The query goes first, because it may hold slashes of its own: "/lists/a.txt?from=x/y"
        // must give "a.txt" and not "y".
        const std::string_view address = path.substr(0, path.find('?'));
        if (const Result named = name_within(place, file, address.substr(address.rfind('/') + 1));
            !named.ok())
            return named;
    }
    // Asked of the final place, after a folder has been given its file name, and before anything
    // is fetched.
    if (!(flags & file_mode::replace_old) && FAFileExists(place))
        return file_error::exists;
    return get_file(server, from_root(path), place);
}

Result Kt2INET_HTTPGetData(const Kt2InetSession& server, std::string_view path, std::vector<std::byte>& data)
{
    const std::string there = from_root(path);
    // Gathered aside, so that after a failure `data` still holds what it did.
    std::vector<std::byte> arriving;
    Result result = check(server, there);
    if (result.ok())
        result = transfers().get(server, there, [&](std::span<const std::byte> piece) {
            arriving.insert(arriving.end(), piece.begin(), piece.end());
            return Result {0};
        });
    if (result.ok())
        data = std::move(arriving);
    return result;
}
