// An archive that exchanges its cards, and what another one would send it.
#pragma once

#include "norvo/exchange/cards/arriving_cards.h"
#include "norvo/exchange/cards/saved_cards.h"
#include "tests/exchange/full_disk.h"
#include "tests/orders/orders_fixture.h"

#include <cctype>
#include <sstream>

namespace norvo {

using Lines = std::vector<std::string>;

// Gives a test a company in the scratch folder with its exports switched on, and helpers that read
// back what was written to Prova_Out, where a line ends in a carriage return.
class SavedCards : public Orders {
protected:
    explicit SavedCards(const std::string& seed = "counter")
        : Orders(seed)
    {
        // path_of and incoming spell out the same "Prova", so these names have to change together.
        zrt_udp.company_file = scratch / "Prova.SOLV";
        zrt_udp.archive_name = "Prova";
        set_company_open(true);
        switch_on(0x7F);
    }
    ~SavedCards() override { set_company_open(false); }

    static void switch_on(std::uint32_t archives)
    {
        change_settings([&](RecordRef<SYST::Stored> status) {
            // Read before the set below replaces them, since begin_exports is given the bits as
            // they were.
            const auto before = static_cast<std::uint32_t>(status[SYST::exported_archives]);
            status.set(SYST::exported_archives, static_cast<std::int32_t>(archives));
            ASSERT_EQ(begin_exports(status, before), 0);
        });
    }

    std::string path_of(const std::string& name) const { return (scratch / "Prova_Out/") + name; }
    Lines lines_of(const std::string& name) const { return lines_in(path_of(name)); }
    static Lines lines_in(const std::string& file)
    {
        std::istringstream text(contents_of(file));
        Lines lines;
        // Lines that start with two slashes are left out, so tests can count and compare the
        // others by position.
        for (std::string line; std::getline(text, line, '\r');)
            if (!line.starts_with("//"))
                lines.push_back(line);
        return lines;
    }
    // As tills and persons write them.
    static std::string unmarked(const Lines& lines)
    {
        std::string typed;
        // A line that starts with 1 loses its last field, the mark: "1\tA\tmark" becomes "1\tA".
        // Other lines stay whole.
        for (const std::string& line : lines)
            typed += (line.starts_with('1') ? line.substr(0, line.rfind('\t')) : line) + '\r';
        return typed;
    }
    // What has left since the last question: the first fields of its lines.
    std::string kinds(const std::string& name) const
    {
        // Lines "1\tA" and "2\tB" give "1 2 ". The file is removed afterwards, so the next call
        // sees what was written since.
        std::string all;
        for (const std::string& line : lines_of(name))
            all += line.substr(0, line.find('\t')) + ' ';
        std::filesystem::remove(path_of(name));
        return all;
    }
};

inline const std::string documents = "300_docfiscali.txt";

class ArrivingCards : public SavedCards {
protected:
    explicit ArrivingCards(const std::string& seed = "counter")
        : SavedCards(seed)
    {
        std::filesystem::create_directory(incoming());
    }
    // Runs before the base destructor closes the company, so the automatic import is told to stop
    // while the company is still open.
    ~ArrivingCards() override { stop_auto_import(); }

    std::string incoming() const { return scratch / "Prova_In/"; }
    void receive(const std::string& name, const std::string& text) const
    {
        // The stream is a temporary that closes at the end of this statement, so the file is
        // complete when the import starts. Binary mode keeps the line ends as given.
        std::ofstream(incoming() + name, std::ios::binary) << text;
        import();
    }
    void import() const
    {
        while (do_auto_import(incoming())) { }
    }
    // What leaves now, as if another archive had made it.
    std::string sent_by_other(const std::string& name) const
    {
        export_saved_cards();
        const std::string text = contents_of(path_of(name));
        std::filesystem::remove(path_of(name));
        return of_other(text);
    }
    // Half of a mark is the card's number there, half the moment: that becomes another one.
    static std::string of_other(std::string text)
    {
        const auto is_mark = [&](std::size_t at, std::size_t length) {
            return at + length <= text.size()
                && std::ranges::all_of(
                    text.substr(at, length), [](unsigned char c) { return std::isxdigit(c); });
        };
        // A mark is either 28 or 36 hexadecimal digits between a tab and the end of the line, or
        // 16 digits that begin six characters after a '>'. Its ninth digit turns from 0 to 1, or
        // from anything else to 0, so the mark differs but keeps its length. A mark cannot start
        // at position 0, which therefore stands for none.
        for (std::size_t at = 0; at < text.size(); ++at) {
            const auto ends_line = [&](std::size_t length) {
                return is_mark(at + 1, length) && text[at + 1 + length] == '\r';
            };
            const bool is_of_head = text[at] == '\t' && (ends_line(28) || ends_line(36));
            const std::size_t mark = is_of_head          ? at + 1
                : text[at] == '>' && is_mark(at + 6, 16) ? at + 6
                                                         : 0;
            if (mark != 0)
                text[mark + 8] = text[mark + 8] == '0' ? '1' : '0';
        }
        return text;
    }
    // Of the newest file whose name ends so.
    std::string log(std::string_view ending) const
    {
        for (const auto& entry : std::filesystem::directory_iterator(incoming()))
            if (entry.path().string().ends_with(ending))
                return contents_of(entry.path());
        return {};
    }
};

}
