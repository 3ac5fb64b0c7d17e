// The operator of the firm's warehouse: he reads the lists of what to ship and of what will come, and answers
// with what he has moved. By his own tables.
#pragma once

#include <algorithm>
#include <map>
#include <stdexcept>
#include <string>
#include <vector>

// read() turns a list into what is wanted, and ship() or receive() turn one such row into a line
// of the answer. The answer is the line that was read with a few places overwritten, so everything
// else comes back unchanged.
class WarehouseOperator {
public:
    // kind and way each join two codes from distant places of the line. thousandths holds 3000 for
    // three pieces.
    struct Wanted {
        std::string kind, way, order, party, article;
        int row = 0;
        long thousandths = 0;
        std::string line;
    };

    static std::vector<Wanted> read(const std::string& list)
    {
        constexpr std::size_t length = 1118;
        if (list.size() % (length + 2) != 0)
            throw std::runtime_error("a line has another length");
        std::vector<Wanted> lines;
        for (std::size_t at = 0; at < list.size(); at += length + 2) {
            const std::string line = list.substr(at, length);
            if (list.substr(at + length, 2) != "\r\n" || line.substr(3, 5) != "DEPOS"
                || line.substr(911, 5) != "DEPOS")
                throw std::runtime_error("a line isn't sound");
            // stoi and stol throw where a number has no digits, so a list with a blank row or
            // quantity fails here.
            lines.push_back({line.substr(0, 2) + line.substr(908, 2), line.substr(9, 1) + line.substr(917, 1),
                text(line, 21, 20), text(line, 131, 6), text(line, 978, 15), std::stoi(line.substr(973, 5)),
                std::stol(line.substr(1008, 10)), line});
        }
        return lines;
    }

    // So many thousandths of a piece have left under that note.
    static std::string ship(
        const Wanted& wanted, const std::string& note, const std::string& date, long moved)
    {
        // A copy, so the same row can be answered twice, under two notes.
        std::string line = wanted.line;
        put(line, 113, 10, note);
        put(line, 798, 8, date);
        put(line, 841, 7, "0000002");
        put(line, 851, 7, "0012500");
        put(line, 868, 10, "0000250000");
        // He sends the row back times ten, row 3 as 00030; receive() leaves these places as it
        // read them.
        put(line, 973, 5, digits(10L * wanted.row, 5));
        put(line, 1018, 10, digits(moved, 10));
        return line + "\r\n";
    }
    // Or have arrived with the supplier's document.
    static std::string receive(
        const Wanted& wanted, const std::string& document, const std::string& date, long moved)
    {
        std::string line = wanted.line;
        put(line, 113, 10, document);
        put(line, 123, 8, date);
        put(line, 1018, 10, digits(moved, 10));
        return line + "\r\n";
    }

    static std::string text(const std::string& line, std::size_t at, std::size_t width)
    {
        const std::string field = line.substr(at, width);
        return field.substr(0, field.find_last_not_of(' ') + 1);
    }

private:
    // The number must not be longer than width: the count of zeros is unsigned and can't go below
    // nothing.
    static std::string digits(long number, std::size_t width)
    {
        const std::string written = std::to_string(number);
        return std::string(width - written.size(), '0') + written;
    }
    static void put(std::string& line, std::size_t at, std::size_t width, std::string field)
    {
        // Cut or filled to its width, so that the places behind it never move.
        field.resize(width, ' ');
        line.replace(at, width, field);
    }
};
