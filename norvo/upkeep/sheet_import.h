// Cards with rows out of a text file, and changes that another installation has sent.
#pragma once

#include "norvo/upkeep/archive_import.h"

#include <functional>
#include <string>

namespace norvo {

// What the first line of a file says of the others.
struct FirstLine {
    bool is_of_cards = false;  // with rows: "TYPE" and their names, or the number that a head begins with
    bool is_of_changes = false;
    char separator = '\t';
    std::string text;
};
FirstLine first_line_of(const FileSpec& path);

// Several lines a card, or changes of any archive that another installation has sent. A file that follows
// from what is here is written as the work `begins`: others may have changed that while the person was asked.
Result import_cards(const TextImport& wish, const FileSpec& path, bool is_from_exchange,
    const FileSpec& known_as = {}, const std::function<Result()>& begins = {});
Result import_changes(const TextImport& wish, const FileSpec& file, const FirstLine& first);

}
