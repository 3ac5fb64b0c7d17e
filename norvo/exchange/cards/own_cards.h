// Finds the stored card that lines of a person's file mean, which may have been changed, copied or typed
// there, and makes of them what it is to become.
#pragma once

#include "database/records.h"
#include "norvo/exchange/cards/copies_in_sheet.h"
#include "norvo/exchange/cards/sheet_changes.h"
#include "records/DBSN.h"

#include <map>
#include <optional>
#include <set>
#include <string>
#include <vector>

namespace norvo {

class OwnCards {
public:
    OwnCards(const archinfo& archive, CardReader& reader, CopiesInSheet& copies, Integrations& integrations);

    // Above 0: it is to be taken, over its `own` where it has one. 0: there is nothing to do.
    Result find(ReadCard& came, bool removes);
    // Lines that come later have this one before them.
    void note_taken(ReadCard& came) { seen[came.card.number()] = hash_of(came); }
    void note_checked(const ReadCard& came) { checked.insert(came.text); }
    // In the transaction of a card that was written: its sheet may come again.
    Result note_sheet(ReadCard& came);
    // Nobody wants it back, also when the same lines come again.
    Result leave_deleted(ReadCard& came);

    int known = 0;
    int changed_here = 0;  // and not in the sheet
    int deleted_here = 0;  // since they left, or were made of their lines
    int made_by_others = 0;
    int rewritten = 0;  // texts that stay, as of CardImport

private:
    Result take_copy(ReadCard& came, Card* original, bool removes);
    Result take_unknown(ReadCard& came, std::int32_t deleted, bool removes);
    Result take_change(ReadCard& came, Card own, bool is_another, bool removes);
    Result take_as_new(ReadCard& came);
    Result follow_original_of(ReadCard& came);
    bool had_left(const ReadCard& came);
    void refuse_if_taken(ReadCard& came);
    struct TypedBefore {
        FormerCard card;
        std::vector<std::string> cells;
        bool is_of_this_file;
    };
    void find_typed_before();
    TypedBefore* card_before_correction(ReadCard& came);
    bool can_be_compared(const ReadCard& came) const;
    SheetChanges changes_of(ReadCard& came, Card& own);
    bool changes_something(ReadCard& came, Card& own);
    bool is_changed_since_left(ReadCard& came, Card& own);
    bool is_here_by_number(ReadCard& came);
    void give_back_code(ReadCard& came, std::int32_t marked);
    std::int32_t find_receipt(RecordView<DBSN::Stored> came) const;

    const archinfo& archive;
    CardReader& reader;
    CopiesInSheet& copies;
    Integrations& integrations;
    IEMType exported;  // the columns that a person gets
    SheetMemory memory;
    std::optional<std::vector<TypedBefore>> typed_before;
    std::map<std::int32_t, std::size_t> seen;  // the cards taken, and their texts
    std::set<std::string> checked;             // receipts that a check hasn't stored, and so doesn't find
};

std::string in_words(const Heading& heading);
// A new card wants the columns that nobody types; a stored one has what the file leaves out of its head.
void look_for_columns(ReadCard& came);
// As the cards of discounts and agreements do: a partner has one class, a new row a quantity, and a customer
// his agreement by itself.
void keep_rules_of_prices(ReadCard& came);

}
