/*
 * Five upgrade steps, each run once per company on a RecordWalk that the caller opens and commits.
 * They fill fields with a fixed value or derive them from older fields of the same record, and
 * x.7.1 also adds deposits and delivery terms. Most values are set without a look at what is
 * there, so a second run would undo later edits; the mark that the caller stores with each step
 * prevents that. Failures go to the walk's notes.
 */
#include "norvo/upkeep/upgrades/versions.h"

#include "records/DBBA.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBFD.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "records/DBRB.h"
#include "records/DBRF.h"
#include "records/DBSK.h"
#include "records/TBAI.h"
#include "records/TBDE.h"
#include "records/TBTC.h"
#include "rules/deposits.h"

#include <array>

namespace norvo {

// The same value in all records.
template <class Of, class Value>
static auto set_all(const TypedField<Of, Value>& field, stored::Given<Value> value)
{
    // The field is held by reference and must outlive the returned function. That function returns
    // nothing, which RecordWalk::change takes as a yes, so every record it reads is written.
    return [&field, value](RecordRef<Of>& record) { record.set(field, value); };
}

static constexpr const char* customers = "Clienti-Fornitori";
static constexpr const char* entries = "Prima Nota";

// ---- x.7.1

// A code that is there already stays as it is.
template <class Of>
static void add_if_missing(RecordWalk& walk, const KeyValue<Of>& key, const Record<Of>& record)
{
    // A failed store is noted rather than needed: the rest of the step is still stored.
    if (!has_record(key))
        walk.note(Of::code, store_record(record, 0));
}

static void add_deposits(RecordWalk& walk)
{
    constexpr int first_new = 10;
    constexpr int after_last = 30;
    // This takes the archive's only turn if companies share it, so it is asked once, before the
    // loop and not for each code.
    if (!walk.is_due(TBDE::code))
        return;
    // Indexes 10 to 29, so 20 steps; a code that exists already counts as one too.
    walk.say("Titoli di deposito", after_last - first_new);
    for (int i = first_new; i < after_last; ++i) {
        Record<TBDE::Stored> deposit;
        deposit.set(TBDE::DECD, depocode_from_index(i)).set(TBDE::DEme, 1);
        add_if_missing<TBDE::Stored>(walk, TBDE::by_code(depocode_from_index(i)), deposit);
        walk.step();
    }
}

// The codes 01 to 03 are those that update_zrtdata_forx71 makes of a card's carriage 1 to 3.
static void add_delivery_terms(RecordWalk& walk)
{
    static constexpr struct {
        const char* code;
        const char* name;
        const char* at_length;
        int incoterm;
    } all[] = {
        {"01", "Assegnato", "Trasporto a vostro carico", 1},
        {"02", "Franco", "Trasporto a nostro carico", 13},
        {"03", "Anticipato", "Trasporto anticipato a vostro carico", 13},
    };
    if (!walk.is_due(TBTC::code))
        return;
    for (const auto& one : all) {
        Record<TBTC::Stored> terms;
        terms.set(TBTC::TCCD, one.code).set(TBTC::TCDE, one.name);
        terms.set(TBTC::TCes, one.at_length).set(TBTC::TCin, one.incoterm);
        add_if_missing<TBTC::Stored>(walk, TBTC::by_code(one.code), terms);
    }
}

// The entry that opened an item has a copy of whether it is paid; an item whose entry can't follow stays.
static bool follows(RecordWalk& walk, RecordRef<DBPA::Stored>& item)
{
    if (item[DBPA::entry] != 0) {
        if (auto entry = find_record(DBPN::by_number(item[DBPA::entry]))) {
            entry.set(DBPN::paid, false);
            // The entry is written before the item: if that fails, false keeps the item unwritten
            // too, and the two still agree. An item without an entry, or whose entry isn't found,
            // is changed alone.
            const Result stored = store_record(entry);
            walk.note(DBPN::code, stored);
            if (!stored.ok())
                return false;
        }
    }
    item.set(DBPA::paid, false);
    return true;
}

void update_zrtdata_forx71(RecordWalk& walk)
{
    add_deposits(walk);
    add_delivery_terms(walk);
    walk.change<DBCF::Stored>(customers, [](RecordRef<DBCF::Stored>& card) {
        // Carriage 2 becomes "02". Outside 1 to 3 the card keeps its delivery terms, but is
        // written all the same for the field below.
        const std::int32_t carriage = card[DBCF::carriage];
        if (carriage >= 1 && carriage <= 3)
            card.set(DBCF::delivery_terms, "0" + std::to_string(carriage));
        card.set(DBCF::CFPV, card[DBCF::CFPF] && card.blank(DBCF::CFPI));
    });
    walk.change<DBPA::Stored>(
        "Partite Aperte", [&](RecordRef<DBPA::Stored>& item) { return follows(walk, item); });
    walk.change<DBRF::Stored>("Aggregazioni", set_all(DBRF::RFPC, rules::Dec(100)));
}

// ---- x.7.4

void update_zrtdata_forx74(RecordWalk& walk)
{
    walk.change<DBBA::Stored>("Banche", set_all(DBBA::BAPI, "IT"));
    walk.change<DBPN::Stored>(entries, set_all(DBPN::of_earlier_years, false));
    walk.change<DBDF::Stored>("Documenti Fiscali", set_all(DBDF::public_variation, false));
}

// ---- x.7.7

// The old list had the countries of the Union alone.
static int nation_of(std::int32_t union_country)
{
    constexpr int italy = 112;
    static constexpr std::array<int, 28> nations {23, 82, 64, 89, 208, 78, 179, 109, italy, 127, 164, 175, 17,
        77, 215, 195, 50, 71, 121, 126, 135, 174, 204, 205, 44, 235, 36, 181};
    // The old numbers begin at 1: 1 gives 23, 9 gives Italy, 28 gives 181. The subtraction is
    // unsigned, so 0 wraps to a huge place and, like 29 or a negative number, falls back to Italy.
    const auto place = static_cast<std::size_t>(union_country) - 1;
    return place < nations.size() ? nations[place] : italy;
}

void update_zrtdata_forx77(RecordWalk& walk)
{
    walk.change<TBAI::Stored>("Aliquote IVA", set_all(TBAI::reverse_charge, false));
    walk.change<DBCF::Stored>(customers, [](RecordRef<DBCF::Stored>& card) {
        // CFCI is only read, so the old country stays on the card beside the new one.
        card.set(DBCF::CFE3, false).set(DBCF::CFTZ, 1).set(DBCF::CFNA, nation_of(card[DBCF::CFCI]));
    });
    walk.change<DBRB::Stored>("Righe Mov. Centri di Costo",
        [](RecordRef<DBRB::Stored>& row) { row.set(DBRB::off_budget, false).set(DBRB::repeatable, false); });
}

// ---- x.7.8

void update_zrtdata_forx78(RecordWalk& walk)
{
    walk.change<DBSK::Stored>("Schede Contabili", set_all(DBSK::is_allocated, false));
    walk.change<DBCF::Stored>(customers, [](RecordRef<DBCF::Stored>& card) {
        for (const auto& option : {DBCF::option_1, DBCF::option_2, DBCF::option_3, DBCF::option_4})
            card.set(option, false);
    });
    walk.change<DBFD::Stored>("IVA Differita", set_all(DBFD::kind, 1));
}

// ---- x.7.9

void update_zrtdata_forx79(RecordWalk& walk)
{
    walk.change<DBCF::Stored>(customers, [](RecordRef<DBCF::Stored>& card) {
        // is_foreign is worked out from each card: true where CFNS is filled, false where it is
        // blank. The other two get the same value on all cards.
        card.set(DBCF::CFNL, false).set(DBCF::CFTV, 1).set(DBCF::is_foreign, !card.blank(DBCF::CFNS));
    });
    walk.change<DBPN::Stored>(entries, set_all(DBPN::document_mark, 1));
}

}
