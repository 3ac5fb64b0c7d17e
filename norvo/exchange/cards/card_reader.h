// Reads the lines of a text file card by card: each head with its rows, its shares of the cost centres and
// its lots.
#pragma once

#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_text.h"
#include "norvo/exchange/cards/read_card.h"
#include "norvo/exchange/cards/sorted_sheet.h"

namespace norvo {

class CardReader {
public:
    // `cards` knows the entries of lists by name.
    CardReader(const archinfo& archive, const CardTextWish& wish, const CardImport& cards);
    CardReader(const CardReader&) = delete;
    CardReader& operator=(const CardReader&) = delete;

    Result opened;
    RecordText file;
    TypesInFile types;

    std::int32_t next_line = 0;  // what the line at hand is; below 0: there is none
    bool is_head() const;        // with which a card begins
    void pass_line();

    // From its head's line on. What is wrong with them refuses the card.
    Result read_card(ReadCard& came, const IEMType& type);
    // All its lines, which nobody understands yet.
    void pass_card(ReadCard& came);
    // What there is to say of its place in the file.
    void note_order(ReadCard& came) const;
    // A line that a person wrote is known by its place, as long as nobody changes the file.
    std::string mark_of_line() const;

    std::string name() const;                           // of the file, by which it is known
    std::string mark_of_file() const;                   // of its place, and who brings it
    int line_in_file(int number) const;                 // where a person finds it
    int work() const { return sheet.work; }             // 0: nobody has counted it
    bool has_all_columns(std::string_view line) const;  // though it has no end

private:
    Result open_in_order();
    void look_ahead();
    void keep_text(ReadCard& came) const;
    bool takes_entry(const IEMColumn& column, std::string_view text, const Kt2Image& image) const;
    bool takes_named_party(
        ReadCard& came, Code of, const IEMColumn& column, std::string_view text, const Kt2Image& image) const;
    bool takes_end_of_number(
        ReadCard& came, const IEMColumn& column, std::string_view text, const Kt2Image& image) const;
    void refuse_cell(ReadCard& came, int place, const IEMColumn& column, const Kt2Image& image);
    Result read(ReadCard& came, Code of, const IEMType& type, const Kt2Image& image, std::int32_t variant);
    Result read_named(
        ReadCard& came, const IEMType& type, const Kt2Image& image, std::int32_t variant, int row);
    Result read_codes(ReadCard& came, Code of, std::span<std::byte> record) const;
    Result read_lot(ReadCard& came);

    const archinfo& archive;
    const CardTextWish& wish;
    const CardImport& cards;
    Card blank;  // with a blank row
    IEMType share_type;
    IEMType lot_type;
    SheetInOrder sheet;
    std::uint64_t written_at = 0;
};

// "3, 5, 8"
std::string numbers_in_words(const std::vector<int>& numbers);

}
