// What a change that the other installation has sent makes of the card here, which may have been changed too,
// or not be the same one.
#pragma once

#include "database/exchanged_cards.h"
#include "norvo/exchange/cards/card_lines.h"
#include "norvo/exchange/cards/card_text.h"
#include "norvo/exchange/cards/rows_of_both.h"
#include "norvo/exchange/cards/typed_text.h"

#include <optional>

namespace norvo {

struct CameChange : TypedText {
    std::string action;
    std::vector<std::byte> record;
    std::vector<Field> given;
    std::string mark;
    std::string text;
    FieldChanges changes = {};   // that a new card had there
    bool code_is_taken = false;  // by a card that has another one there
    CardRows rows = {};
};

class ChangesHere {
public:
    // Of this archive. What is refused stands in the logs of `cards`.
    ChangesHere(const CardTextWish& wish, Code archive, const TypesInFile& types, CardImport& cards);

    // `more`: the field before its mark.
    Result take(CameChange& came, const std::string& more);

    // For whoever has called it to take over.
    int known = 0;                  // it has said nothing new
    std::string renamed;            // see CardText
    std::string in_use;             // as it came, when somebody has its card open
    bool lacks_price_list = false;  // see CardText

private:
    ConstBytes code_in(ConstBytes record) const;
    std::int32_t card_with(ConstBytes code, const CameChange& came, std::vector<std::byte>& record) const;
    Result store(CameChange& came, const std::string& more, const std::string& code_there, bool& waits);
    Result take_lost(CameChange& came, std::int32_t card, ConstBytes own, const std::string& code_there,
        FieldChanges changes);
    bool has_come(std::int32_t card) const;
    std::int32_t find_listed_here(const CameChange& came, std::vector<std::byte>& own) const;
    Result join_listed(CameChange& came, std::int32_t card, ConstBytes own, const std::string& code_there);
    ImportOutcome type_in(const CameChange& came, ConstBytes record, ConstBytes own);
    ImportOutcome store_whole(const CameChange& came, ConstBytes record, ConstBytes own);
    Result add(const CameChange& came, const std::string& code_there);
    Result note_refused(const CameChange& came, const std::string& code_there) const;
    bool is_new_here(const CameChange& came) const;
    ConstBytes name_in(ConstBytes record) const;
    bool is_another(ConstBytes own, const CameChange& came) const;
    Result add_beside(CameChange& came, ConstBytes own, const std::string& code_there);
    std::string who_is_here_already(ConstBytes record) const;
    Result tell_code(std::int32_t card, const std::string& code_there, ConstBytes record) const;
    std::string sum_of_name(ConstBytes record) const;
    Result add_beside_forgotten(
        CameChange& came, std::int32_t card, ConstBytes own, const std::string& code_there);
    std::optional<std::vector<std::byte>> joined_with(ConstBytes own, const CameChange& came) const;
    Result learn_code(CameChange& came, const std::string& more);
    bool is_meant(const CameChange& came, std::int32_t card, ConstBytes own, const std::string& name) const;
    std::int32_t card_with_name_of(ConstBytes record) const;
    Result take_back(CameChange& came, std::int32_t holder, ConstBytes own, const std::string& code_there);
    Result change(CameChange& came, std::int32_t card, ConstBytes own, const FieldChanges& changes);
    Result remove(const CameChange& came, std::int32_t card, const std::string& known_there);
    bool was_changed(std::int32_t card, const std::string& known_there) const;
    bool is_needed(std::int32_t card) const;
    Result note(const std::string& mark, const std::string& what) const;

    const CardTextWish& wish;
    const Code archive;
    const TypesInFile& types;
    CardImport& cards;
};

}
