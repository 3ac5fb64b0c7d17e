/*
 * Rewrites a spreadsheet's file with tabulators between its cells, in a temporary folder of its
 * own that the destructor removes. The comments come first, then record by record.
 */
#include "norvo/upkeep/tabulated_copy.h"

#include "kt4/base/text.h"
#include "kt4/files/delimited.h"
#include "kt4/files/replace.h"
#include "norvo/exchange/cards/card_lines.h"

#include <cerrno>
#include <cstdlib>
#include <filesystem>

namespace norvo {

TabulatedCopy::~TabulatedCopy()
{
    // A destructor mustn't throw, so what can't be removed stays behind.
    std::error_code left_behind;
    if (!folder.empty())
        std::filesystem::remove_all(folder, left_behind);
}

Result TabulatedCopy::write(const FileSpec& file, char separator, Quotes quotes)
{
    std::error_code unknown;
    // mkdtemp writes the folder's name over the six X, in place.
    std::string own = std::filesystem::temp_directory_path(unknown) / "norvo-XXXXXX";
    if (unknown || !::mkdtemp(own.data()))
        return code_from_errno(unknown ? unknown.value() : errno);
    folder = own;
    path = folder + '/' + FAGetFileName(file);
    IEMType lines;
    lines.use_spreadsheets(separator);
    RecordText text;
    Result read = text.open(file);
    text.is_whole = [](std::string_view) { return true; };
    std::string copy;
    for (const std::string& comment : names_in_file(file))
        copy += comment + '\r';
    while (read.ok() && (read = text.next(lines)).ok()) {
        const std::string line = text.whole_record();
        for (std::string_view rest = line; !rest.empty();) {
            const std::string cell = next_field(rest, separator);
            copy += quotes == Quotes::stay ? as_field(cell) : cell;
            copy.append(rest.empty() ? 0 : 1, '\t');
        }
        if (!text.has_no_end())
            copy += '\r';
    }
    // The end of the file is the only good way out of the loop; after another failure no copy is
    // written.
    return read == file_error::end_of_file ? replace_file(path, std::as_bytes(std::span(copy))) : read;
}

}
