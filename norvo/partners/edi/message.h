// One EDI file while it is put together, and its way into the folder that the partner's program looks at.
#pragma once

#include "norvo/cards/card_files.h"
#include "norvo/partners/edi/records.h"
#include "records/SYST.h"

#include <functional>

namespace norvo::edi {

Line record(std::string_view tag, std::size_t length);
// "14" for a location number of 13 digits.
std::string_view kind_of_code(std::string_view code);
// By the codes that the partners know; empty for what is taxed.
std::string_view why_untaxed(std::string_view vat_code);
// Its BGM, but for the number. `length` is what the message has of that record.
Line message_head(std::string_view name, const std::string& sender, const std::string& recipient,
    DayNumber date, std::size_t length = head::length);

class Message {
public:
    // `about` says which card has a figure that the record has no room for.
    void add(const Line& line, std::string_view about = {});

    const std::string& text() const { return lines; }
    Result result(SentFile& sent) const;  // refuses such figures

private:
    std::string lines;
    std::string spoilt;
    bool is_sound = true;
};

struct MessageKind {
    std::string_view name;  // "INVOIC"; its files are called so too
    // In the program's folder; its first line may name another place for them. Empty: they have none.
    std::string_view path_file;
    TypedField<SYST::Stored, std::int32_t> counter;
};

// Writes the file under the company's next number. `make` gets it and gives the text; what it stores
// meanwhile stands or falls with the file.
Result put(const MessageKind& kind, SentFile& sent,
    const std::function<Result(std::int32_t number, std::string& text)>& make);

}
