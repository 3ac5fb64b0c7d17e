// Our texts as the toolkit's.
#pragma once

#include <QString>

#include <string_view>

namespace platform {

inline QString to_toolkit(std::string_view text)
{
    return QString::fromUtf8(text.data(), static_cast<qsizetype>(text.size()));
}

}
