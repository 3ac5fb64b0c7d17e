// The codes of an article: written as EAN-13 where the company wants that, and proposed for a new one.
#pragma once

#include "kt4/base/error.h"
#include "norvo/cards/form_values.h"
#include "records/SYST.h"

#include <string>

namespace norvo {

class CardLogic;
class Rules;

// Under that option of the company a code must be a number, and becomes EAN-13. 0, or the refusal.
std::int32_t as_ean13(FormValues& values, FieldId code, const Bit<SYST::Stored>& option);
void ean13_rules(Rules& r);  // for the article's own code, its bar code and its alternative one

// The first automatic code that no article has, from this number on; the number becomes its own. A counter
// that stands too high leaves no room behind it: then they go on behind as many as there are articles, or
// wherever one is free.
std::string free_article_code(std::int32_t& number, std::string_view producer, std::string_view category);

// Each of the three counters passes over the codes that are in use. One that has run out proposes nothing.
class ArticleCodes {
public:
    explicit ArticleCodes(CardLogic& card)
        : card(card)
    {
    }

    void forget() { proposals = {}; }
    void propose();                  // on a new card
    void orvo_upd_default_mgcode();  // again, after a change of the category; a code that was typed stays
    void proponi_default_mgcode();   // again, with the producer's prefix
    // Before the save: a proposal that another has taken meanwhile gives way to the next.
    void keep_free();
    Result count();  // in the save: the counters go on to the numbers that were proposed

private:
    enum Which { article_code, barcode, service_code };
    struct Proposal {
        std::int32_t number = 0;  // 0: none was made
        std::string code;
    };

    void propose(Which which, std::int32_t first);
    // Of the two that are EAN-13; empty when the number doesn't fit.
    std::string code_of(Which which, std::int32_t number) const;
    bool stands(Which which) const;

    CardLogic& card;
    std::array<Proposal, 3> proposals;
    std::string prefix;
};

}
