/*
 * Writes an error file line by line, counting the lines so that closing can delete a file that got
 * none. Failures to create or close it are told here, while failed writes go back to the caller.
 */
#include "norvo/session/error_file.h"

#include "norvo/session/session.h"

namespace norvo {

ErrorFile open_error_file(const FileSpec& spec)
{
    ErrorFile errors {{}, spec};
    const Result created = FACreateEx(errors.file, spec, 0, 0, file_mode::replace_old | file_mode::open_new);
    if (created < 0)
        Kt2Err(created, id("CRFE"), spec, 0);
    return errors;
}

Result put_err_in_file(ErrorFile& errors, std::string_view line)
{
    if (const std::int32_t written = FAWrite(errors.file, line); written < 0)
        return written;
    ++errors.lines;
    return FAWriteEOL(errors.file, line_kind::cr);
}

void close_error_file(ErrorFile& errors)
{
    // Without a stream nothing was created, so nothing is closed or deleted.
    if (!errors.file.stream)
        return;
    if (const Result closed = FAClose(errors.file); closed < 0)
        Kt2Err(closed, id("CRFE"), errors.spec, 0);
    if (errors.lines == 0)
        ignore(FADelete(errors.spec), "an empty file tells nobody anything");
}

std::string get_cm_error_message(std::int32_t code)
{
    // The range that code_missing_in yields: the letters CF are 0x4346 = 17222, stored as 17222 -
    // 131072 = -113850, and the lower 16 bits give them back.
    constexpr std::int32_t first = -131072, last = -65537;
    if (code < first || code > last)
        return form_error_text(code);
    const auto letters = static_cast<std::uint32_t>(code) & 0xFFFF;
    return std::string("Codice non trovato archivio/tabella XX") + static_cast<char>(letters >> 8)
        + static_cast<char>(letters & 0xFF);
}

std::string_view without_question(std::string_view words)
{
    // A question without " Vuoi " stays whole, as rfind then answers npos.
    return words.substr(0, words.ends_with('?') ? words.rfind(" Vuoi ") : words.npos);
}

Result put_generic_err(ErrorFile& errors, std::int32_t code, Code archive)
{
    std::string package;
    const std::int32_t local = Kt2NormalizeError(code, nullptr, nullptr, &package);
    const Result named = put_err_in_file(errors,
        "// Archivio: " + code_text(archive) + " errore = " + std::to_string(local) + ' ' + package
            + " ** err = " + std::to_string(code) + " **");
    const std::string words = get_cm_error_message(code);
    return named < 0 || words.empty() ? named
                                      : put_err_in_file(errors, "// " + std::string(without_question(words)));
}

}
