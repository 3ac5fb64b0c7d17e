// Cards out of a text file, one after the other: those that another installation has sent, a corrected log, a
// file that somebody chose.
#pragma once

#include "kt4/files/record_text.h"
#include "norvo/cards/card_import.h"
#include "norvo/exchange/cards/former_card.h"

#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace norvo {

struct CardTextWish {
    enum class Does { store, remove };

    FileSpec file;
    FileSpec known_as = {};  // its logs lie beside this one; none: beside the file itself
    Does does = Does::store;
    Writing pass = Writing::commit;
    std::int32_t rights = -1;  // as CardImport; no exchange of ours has any
    // The program reads what has come: cards that it can't take yet wait, and lines that a person wrote get
    // marks of their own. Else the first are refused, and a card that is here already is replaced.
    bool from_exchange = false;
    bool others_wait = false;  // cards that came before this file
    // Asked once, behind all others, of cards that were deleted here since they had left, or were changed
    // here and are to be deleted. None: the first come, and the others are refused.
    std::function<bool(const std::vector<std::string>& names)> wants_after_all = {};
};

// The comments that say how its lines are to be read.
std::vector<std::string> names_for(const CardTextWish& wish);
// Somebody changes it, here or elsewhere: what comes for it waits until he has done.
bool is_in_use(Code archive, std::int32_t card);

class CardText {
public:
    virtual ~CardText() = default;

    // end_of_file behind the last card. One that is refused is no failure.
    virtual Result take_next() = 0;
    // As of CardImport: between two cards.
    virtual bool go_on(const std::function<bool()>& serve) = 0;
    virtual Result end() = 0;

    // How far it has come, out of how much: bytes, or what takes as long.
    virtual std::int64_t position() const = 0;
    virtual std::int64_t length() const = 0;

    struct Outcome {
        int imported = 0;
        int created = 0;  // of them: the others were changed
        int known = 0;    // they had come before, or hold the same already
        int errors = 0;
        int warnings = 0;
        int made_by_others = 0;  // with which they come, or have come: they were passed over
        std::vector<FileSpec> error_logs = {};
        std::vector<FileSpec> warning_logs = {};
        int marked = 0;         // of the imported ones: deleted, but others still need them
        int damaged_line = 0;   // from which on nothing was read
        int changed_here = 0;   // since their lines were written, and not in these: they stay
        int deleted_here = 0;   // likewise: they stay so
        int rewritten = 0;      // texts that stay, as of CardImport
        bool had_left = false;  // new ones, from another archive
        int last_line = 0;      // up to which cards would come a second time; 0: they are known

        CardImport::CommonRefusal common_refusal = {};

        // Still here, beside those that their lines have brought since they were corrected.
        std::vector<FormerCard> replaced = {};
    };
    virtual Outcome outcome() const = 0;

    std::string waiting;                 // cards as they came, and
    bool waits_for_new_version = false;  // whether that would help
    bool waits_for_year = false;         // until it is open here
    bool waits_for_person = false;       // who has a card open
    bool lacks_price_list = false;       // which a customer has there: the desk hears of the warning
    std::string renamed;                 // those that have another code here than there: a line each
    // In which company the next card belongs, from 0: take_next() does nothing before the session is there.
    // Below 0: in any.
    int company = -1;
};

// Of an archive with rows. Each card is stored as it came, under a number of its own, with its lots and its
// shares of the centres, in the year that it falls into here.
std::unique_ptr<CardText> import_from_file(const archinfo& archive, const CardTextWish& wish);

}
