// A copy with tabulators of a file that a spreadsheet has written otherwise; it goes with this. Of the
// comments it has those that say how the lines are to be read.
#pragma once

#include "kt4/base/error.h"
#include "kt4/files/file.h"

#include <string>

namespace norvo {

class TabulatedCopy {
public:
    enum class Quotes { stay, fall_away };

    TabulatedCopy() = default;
    ~TabulatedCopy();
    TabulatedCopy(const TabulatedCopy&) = delete;
    TabulatedCopy& operator=(const TabulatedCopy&) = delete;

    Result write(const FileSpec& file, char separator, Quotes quotes = Quotes::stay);

    FileSpec path;

private:
    std::string folder;  // its own: the file may lie where nobody may write, or several may import from there
};

}
