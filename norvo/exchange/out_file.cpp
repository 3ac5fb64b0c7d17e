#include "norvo/exchange/out_file.h"

#include "common/errors-sales.h"
#include "kt4/files/path.h"
#include "kt4/files/replace.h"
#include "norvo/exchange/plain_text.h"
#include "norvo/session/session.h"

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

Result OutFile::commit() const
{
    const Result missed = answers.result();
    return missed.ok() ? replace_file(target, std::as_bytes(std::span(content))) : missed;
}

Result outgoing_folder(std::string& folder)
{
    const FileSpec wanted = FAResolveFileSpec(zrt_udp.company_file) + zrt_udp.archive_name + "_Out";
    return FACreateOrFindDirectory(wanted, true, &folder).ok() ? 0 : refusal::output_folder_unreachable;
}

std::string safe_file_name(std::string_view name)
{
    std::string safe = in_ascii(name);
    std::erase_if(
        safe, [](char letter) { return std::string_view("/\\: ").find(letter) != std::string::npos; });
    return safe;
}

}
