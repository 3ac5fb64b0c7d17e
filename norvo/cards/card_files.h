// The files that a card leaves as, for a partner's program. Each kind is a line in its area's `files`. The
// card's window shows the button "Trasmetti" while a line has something for the card, and then writes all
// that have, in their order.
#pragma once

#include "kt4/base/code.h"
#include "kt4/base/error.h"
#include "rules/record.h"

#include <span>
#include <string>
#include <vector>

namespace norvo {

struct SentFile {
    std::string path;                   // empty: it leaves with others
    std::string said;                   // "Generato il file INVOIC0000042.txt."
    std::vector<std::string> left_out;  // told behind it, each by its name
    std::string at;                     // what a failure is about: "Riga 3, articolo TAZ"
    bool draft_is_agreed = false;       // asked once for all files of a card
};

std::string in_words(const SentFile& sent);  // for the person, with its whole path
// Tells what became of a file, by the text of its name: where it is and what was left out, or why there is
// none. True when it is there.
bool tell_sent(Code title, Result result, const SentFile& sent);

struct CardFile {
    Code archive;
    // The firm has this partner, and the card is one for him. Asked whenever a card is shown, and after each
    // field of a new one.
    bool (*applies)(stored::ConstPlace head);
    Code title;  // the text of its name
    // By the card's own number, once it is saved. A failure leaves no file and uses up no number.
    Result (*write)(std::int32_t card, SentFile& sent);
    // What would stop it, for one that isn't its card's first: asked before any is written.
    Result (*check)(std::int32_t card, SentFile& sent) = nullptr;
};

void install_card_files(std::span<const CardFile> more);
bool has_card_files(Code archive);  // whichever partners the firm has
bool leaves_as_file(Code archive, stored::ConstPlace head);
// Tells how each went; after a failure the others don't follow. What can be known before stops them all.
void send_card(Code archive, stored::ConstPlace head, std::int32_t card);

}
