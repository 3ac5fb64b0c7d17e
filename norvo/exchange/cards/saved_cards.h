// Another installation gets the cards that are made here. Each leaves once, in the file of its archive in the
// outgoing folder; the mark at the end of its first line tells it from all others, wherever it comes again.
//
// The company's status says which archives are exchanged, and up to which number their cards have left. What
// isn't final by then waits until it is.
#pragma once

#include "kt4/files/record_text.h"
#include "norvo/cards/card_record.h"
#include "norvo/exchange/cards/card_marks.h"
#include "norvo/session/company_records.h"
#include "norvo/session/program_options.h"

#include <string>
#include <string_view>

namespace norvo {

struct ExchangedArchive {
    Code code;
    std::uint32_t switched_on;  // its bit in SYST::exported_archives
    std::remove_cv_t<decltype(SYST::exported_entry)> last_exported;
    std::string_view file;
};
// In the order in which they are exported.
inline constexpr ExchangedArchive exchanged_archives[] = {
    {id("DBMV"), 0x01, SYST::exported_movement, "200_carscarico.txt"},
    {id("DBDF"), 0x02, SYST::exported_document, "300_docfiscali.txt"},
    {id("DBOR"), 0x04, SYST::exported_customer_order, "400_ordclienti.txt"},
    {id("DBAQ"), 0x08, SYST::exported_supplier_order, "500_ordfornito.txt"},
    {id("DBPN"), 0x10, SYST::exported_entry, "600_primanota.txt"},
    {id("DBSN"), 0x20, SYST::exported_receipt, "700_scontrini.txt"},
    {id("DBLO"), 0x40, SYST::exported_lot, "800_lotti.txt"},
};
const ExchangedArchive* exchanged(Code archive);  // none: null
// The company at work sends the cards of this archive, and gets those of the other installation.
bool is_exchanged(Code archive);

// Hands over a card that somebody has just built, stored or not, or that the other installation has lost: it
// leaves with the next export, if the caller's transaction is stored. Also at a client. Rooms below call it
// as hand_over (norvo/cards).
Result export_current_arch(const archinfo& archive, Card& card, ConstBytes document = {});

// A lost one that was made there goes home, with the names of what it awaits here.
Result send_card_home(const archinfo& archive, Card& card, const NamesByRow& awaited);

// The same for one that may be built of another card more than once: by its mark it arrives once. It waits
// under the negative of that card's number.
Result let_built_card_leave(
    const archinfo& archive, Card& card, std::int32_t built_of, const std::string& mark);

// With this option journal entries leave in the format of another program, which a partner's room installs.
// It adds whole lines with their ends to the text. `document` is the sales document (DBDF) that the entry is
// being made of; empty for an entry that lies in the archive.
inline constexpr ProgramOption entries_for_other_program {configuration::variants, 0x10};
using EntryWriter = Result (*)(Card& entry, ConstBytes document, std::string& text);
void install_entry_writer(EntryWriter writer);
bool is_for_other_program(Code archive);

// The other installation makes one for itself: of the document or entry that this one was made of, or when it
// turns the year.
bool stays_here(Code archive, ConstBytes head);
// A card made here that hasn't left yet, of an archive that is switched on.
bool leaves_later(Code archive, std::int32_t card);
// Its lines, as both installations have them where nobody has changed it since: what is changed of a card
// that has left, or has come, stays here. Empty for all others; but a draft that became final since the last
// export may still be here.
std::string lines_that_have_left(const archinfo& archive, std::int32_t card);
// Those of one of the exchanged archives that haven't left yet. One that can't be read waits until it can.
// Only where the archive is held.
Result export_batch(Code archive);
// Of all companies and archives that are switched on, and what was handed over. A failure is told; the cards
// leave with the next export.
void export_saved_cards();
// Before a copy of the archive is made: whatever leaves afterwards is the same card in the copy.
void mark_saved_cards();
// Else also when the company is closed.
inline constexpr ProgramOption exports_before_uploads_alone {configuration::more_variants, 0x10000};

// Archives that are switched on in this status but not in the word of before: both sides begin as copies of
// one archive, so only what is made or made final from now on leaves.
Result begin_exports(RecordRef<SYST::Stored> status, std::uint32_t before);
// Files that a person or a partner has made name no company, so only one of them can exchange its cards. Also
// true for who may not know.
bool another_company_exports();

}
