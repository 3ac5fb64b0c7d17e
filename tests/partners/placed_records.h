// Records of fixed width, written by hand: "BGM 115 4711, 150 20260331; NAI 3 8098765000013, 20 14" puts each
// text at its place, and ends the lines.
#pragma once

#include <string>

inline std::string placed_records(const std::string& source)
{
    std::string file;
    for (std::size_t at = 0; at < source.size();) {
        const std::size_t end = std::min(source.find(';', at), source.size());
        at = source.find_first_not_of(' ', at);
        std::string line = source.substr(at, 3);
        for (std::size_t field = at + 3; field < end;) {
            field = source.find_first_of("0123456789", field);
            if (field >= end)
                break;
            // The text starts one blank behind its place and runs to the next comma or the end of
            // the record, so it can hold blanks but neither commas nor semicolons.
            const std::size_t text = source.find(' ', field) + 1;
            const std::size_t stop = std::min(source.find(',', text), end);
            const std::size_t place = std::stoul(source.substr(field, text - field));
            line.resize(std::max(line.size(), place + stop - text), ' ');
            line.replace(place, stop - text, source, text, stop - text);
            field = stop + 1;
        }
        file += line + "\r\n";
        at = end + 1;
    }
    return file;
}
