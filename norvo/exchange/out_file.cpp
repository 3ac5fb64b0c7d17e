/*
 * Puts a file together in memory and hands it to the disk in one replacement, and finds the
 * folders beside the archive that such files leave from and arrive in. A caller asks check_place
 * before long work, takes go_on where an older file is to be continued, writes, and ends with
 * commit. Until commit nothing of it is on the disk, so dropping the object leaves the old file as
 * it was.
 */
#include "norvo/exchange/out_file.h"

#include "common/errors-sales.h"
#include "kt4/files/path.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/session/paths.h"
#include "norvo/session/session.h"

#include <algorithm>
#include <cerrno>
#include <unistd.h>

namespace norvo {

OutFile::OutFile(std::string path)
    : target(std::move(path))
{
}

Result OutFile::check_place() const
{
    return ::access(FAResolveFileSpec(target).c_str(), W_OK | X_OK) == 0 ? 0 : code_from_errno(errno);
}

Result OutFile::go_on()
{
    auto held = std::make_unique<FileLock>();
    // The lock comes before the read, or another's lines could arrive between them and be lost at
    // commit. It goes to the member only at success; a failed read lets it go.
    if (const Result taken = held->take(target); !taken.ok())
        return taken;
    std::vector<std::byte> old;
    if (const Result read = read_file(target, old); !read.ok() && read != file_error::not_found)
        return read;
    content.insert(0, reinterpret_cast<const char*>(old.data()), old.size());
    lock = std::move(held);
    return 0;
}

Result OutFile::commit() const
{
    const Result missed = answers.result();
    return missed.ok() ? replace_file(target, std::as_bytes(std::span(content))) : missed;
}

static constexpr const char* incoming = "_In";

static Result folder_beside_archive(const char* ending, std::string& folder)
{
    const FileSpec wanted = FAResolveFileSpec(zrt_udp.company_file) + zrt_udp.archive_name + ending;
    return FACreateOrFindDirectory(wanted, true, &folder).ok() ? 0 : refusal::output_folder_unreachable;
}

Result outgoing_folder(std::string& folder)
{
    return folder_beside_archive("_Out", folder);
}

Result incoming_folder(std::string& folder)
{
    return folder_beside_archive(incoming, folder);
}

std::vector<std::string> incoming_folders()
{
    std::vector<std::string> folders;
    for (const FileSpec& beside : {program_folder() + '/', FAResolveFileSpec(zrt_udp.company_file)}) {
        FileSpec folder;
        if (FACreateOrFindDirectory(beside + zrt_udp.archive_name + incoming, false, &folder).ok()
            && std::ranges::count(folders, folder) == 0)
            folders.push_back(folder);
    }
    return folders;
}

std::string safe_file_name(std::string_view name)
{
    std::string safe = in_ascii(name);
    // in_ascii has made blanks of control characters, and they are dropped here with the others:
    // "Rossi / Figli" gives "RossiFigli".
    std::erase_if(
        safe, [](char letter) { return std::string_view("/\\: ").find(letter) != std::string::npos; });
    return safe;
}

}
