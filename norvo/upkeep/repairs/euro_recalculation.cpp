/*
 * Divides the lire amounts and prices of chosen archives by the rate of the euro and stores the
 * results beside them. The panel turns its ticks into a list of archive codes, checks place,
 * rights and consent, and hands the list to `ricalcola_euro`, which takes a RecordWalk through one
 * company or all. Each archive passes `upd_one_euroready_file`, which leaves out documents in
 * foreign currency and fields that never had lire. Archives with areas of a warehouse are walked
 * again for each warehouse, and the walk's commit gives the final result.
 */
#include "norvo/upkeep/repairs/euro_recalculation.h"

#include "common/errors.h"
#include "common/repairs.h"
#include "database/archive.h"
#include "database/door.h"
#include "kt4/base/text.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/company_turns.h"
#include "norvo/session/process_mode.h"
#include "norvo/session/records.h"
#include "norvo/upkeep/upgrades/record_walk.h"
#include "records/DBAQ.h"
#include "records/DBBZ.h"
#include "records/DBDF.h"
#include "records/DBLP.h"
#include "records/DBMG.h"
#include "records/DBOR.h"
#include "records/DBRA.h"
#include "records/DBRI.h"
#include "records/DBRO.h"
#include "records/DBRQ.h"
#include "records/TBMA.h"
#include "rules/deposits.h"
#include "rules/exchange_rates.h"
#include "rules/money.h"

#include <algorithm>

namespace norvo {

// In the order of the panel's check boxes.
static constexpr std::string_view archives_of[]
    = {"DBCF", "DBPN", "DBPA DBRP", "DBCE DBRC", "DBPM DBRE", "DBMG DBMX", "DBRM", "DBIN", "DBLP",
        "DBDF DBRI", "DBAG", "DBBZ", "DBEF", "DBPR", "DBOR DBRO", "DBAQ DBRA", "DBRS", "DBFD DBRD", "DBRQ"};

// These came after the lira, and never had their own amount in it.
static bool was_never_in_lire(Code archive, std::uint16_t place)
{
    static constexpr std::pair<Code, Field> fields[] = {{DBMG::code, DBMG::purchase_offer},
        {DBMG::code, DBMG::sale_offer}, {DBMG::code, DBMG::transport_costs},
        {DBRI::code, DBRI::purchase_price}, {DBRI::code, DBRI::sale_price}, {DBRI::code, DBRI::cost},
        {DBBZ::code, DBBZ::BZcc}, {DBBZ::code, DBBZ::BZce}, {DBBZ::code, DBBZ::BZpe},
        {DBBZ::code, DBBZ::BZp6}, {DBOR::code, DBOR::withholding}, {DBRO::code, DBRO::purchase_price},
        {DBRO::code, DBRO::sale_price}, {DBRO::code, DBRO::cost}, {DBRQ::code, DBRQ::sale_price}};
    // A place belongs to a field if it lies anywhere in its bytes, so a field that holds several
    // amounts is covered whole. With offset 100 and length 16, places 100 to 115 count and 116
    // doesn't.
    const auto holds
        = [&](const Field& field) { return place >= field.offset && place < field.offset + field.length; };
    return std::ranges::any_of(
               fields, [&](const auto& one) { return one.first == archive && holds(one.second); })
        || (archive == DBMG::code
            && (std::ranges::any_of(DBMG::free_purchases, holds) || std::ranges::any_of(DBMG::fifo, holds)));
}

// What is in dollars has dollars in both halves.
static bool is_in_another_currency(Code archive, std::span<std::byte> record)
{
    const auto head = [&] { return RecordView<DBRI::Stored>(record)[DBRI::head]; };  // in all rows
    // Rows of DBRO and DBRA are read through the view of DBRI, which holds only while the three
    // offsets agree. The build stops when one of them is moved.
    static_assert(DBRO::head.offset == DBRI::head.offset && DBRA::head.offset == DBRI::head.offset);
    std::string currency;
    switch (archive) {
    case DBDF::code:
        currency = RecordView<DBDF::Stored>(record)[DBDF::currency];
        break;
    case DBOR::code:
        currency = RecordView<DBOR::Stored>(record)[DBOR::currency];
        break;
    case DBAQ::code:
        currency = RecordView<DBAQ::Stored>(record)[DBAQ::currency];
        break;
    case DBLP::code:
        currency = RecordView<DBLP::Stored>(record)[DBLP::currency];
        break;
    case DBRI::code:
        // A row takes the currency of its document, which is looked up by the head's number for
        // each row. The two cases below do the same with their own documents.
        currency = record_by_id<DBDF::Stored>(head())[DBDF::currency];
        break;
    case DBRO::code:
        currency = record_by_id<DBOR::Stored>(head())[DBOR::currency];
        break;
    case DBRA::code:
        currency = record_by_id<DBAQ::Stored>(head())[DBAQ::currency];
        break;
    }
    return rules::is_foreign(currency);
}

// The divisor's further decimals have the last one rounded, also of a price with four.
static void convert(std::span<std::byte> record, std::uint16_t place, int decimals)
{
    constexpr std::size_t half = 8;
    // The lire lie in the first 8 bytes and the euro in the next 8. Only the second half is
    // written, so a repeated run starts from the same lire. At 1936.27 lire to the euro, 10000
    // lire become 5.16 with two decimals.
    const auto pair = record.subspan(place, 2 * half);
    const rules::Dec rate = rules::settings().lire_per_euro.widened(decimals + 2);
    rules::Dec(pair.first(half)).over(rate, decimals).store(pair.last(half));
}

static void upd_one_euroready_file(RecordWalk& walk, const database::Archive& archive)
{
    // The decimals are those of the company being walked, which need not be the one the person
    // works in.
    const auto status = record_by_id<SYST::Stored>(walk.company());
    walk.change_all(archive.code, [&](std::span<std::byte> record) {
        // Decided before any amount is touched: dividing dollars by the rate of the lira would
        // spoil their second half.
        if (is_in_another_currency(archive.code, record))
            return false;
        for (const std::uint16_t place : archive.amounts)
            if (!was_never_in_lire(archive.code, place))
                convert(record, place, status[SYST::euro_decimals]);
        for (const std::uint16_t place : archive.prices)
            if (!was_never_in_lire(archive.code, place))
                convert(record, place, status[SYST::euro_price_decimals]);
        return archive.code != DBMG::code
            || RecordView<DBMG::Stored>(record)[DBMG::kind] != DBMG::kit;  // its price is that of its parts
    });
}

// The stock of each warehouse lies apart.
static void convert_stocks(RecordWalk& walk, const database::Archive& archive)
{
    // The list is complete before the first reference is set, so that the scan of TBMA doesn't run
    // while the reference changes.
    std::vector<std::int32_t> warehouses;
    for (const auto& warehouse : scan(TBMA::by_code()))
        warehouses.push_back(get_magaref_from_code(warehouse[TBMA::MACD]));
    for (const std::int32_t warehouse : warehouses) {
        walk.say(archive.name, get_num_in_file(archive.code));
        walk.need(ZRTClientSetREF(warehouse));
        upd_one_euroready_file(walk, archive);
    }
    // Back to 0, because the archives that follow in `ricalcola_euro` are walked without setting a
    // reference of their own.
    walk.need(ZRTClientSetREF(0));
}

Result ricalcola_euro(const std::string& archives, int company)
{
    RecordWalk walk("Ric. Euro...");
    const auto convert_all = [&] {
        for (const Code code : database::codes_in(archives)) {
            const database::Archive& archive = *database::find_archive(code);
            // Of a shared archive each company still has parts of its own.
            if (!walk.is_due(code) && archive.areas.empty())
                continue;
            walk.say(archive.name, get_num_in_file(code));
            upd_one_euroready_file(walk, archive);
            // The walk above has gone through the archive without a warehouse set. Where an area
            // belongs to warehouses, each of them has further records to convert.
            if (std::ranges::any_of(archive.areas, &database::Area::of_warehouse))
                convert_stocks(walk, archive);
        }
    };
    if (company == 0)
        walk.in_each_company(convert_all);
    else
        walk.in_company(company, convert_all);
    return walk.commit();
}

Result EuroRecalculation::run(const Options& wanted)
{
    std::string archives;
    std::string names;
    for (std::size_t group = 0; group < std::size(archives_of); ++group) {
        if (!wanted.groups.checked[group])
            continue;
        // A box is tied to its archives by position alone. The third one adds "DBPA DBRP" to the
        // work, while the question to the person names just the first of the two, DBPA.
        add_to_list(archives, archives_of[group], " ");
        const database::Archive* const head
            = database::find_archive(database::codes_in(archives_of[group])[0]);
        add_to_list(names, head->name);
    }
    if (archives.empty())
        return refusal::no_archive_chosen;
    if (!holds_the_archive())
        return refusal::only_beside_archive;
    // The right to enter every company is asked for only when all are wanted. Like the checks
    // before it, it comes ahead of the question, so nobody agrees to what would then be refused.
    const bool all = wanted.companies == RIEU::Companies::all;
    if (all && !may_enter_all_companies())
        return refusal::company_not_permitted;
    if (!agreed(MGetString(text_id::REAS, {names}), MGetString(text_id::REDO)))
        return database::code::cancelled;
    // The session counts companies from 0, `ricalcola_euro` from 1, with 0 for all. Company 0
    // therefore goes in as 1; without the addition it would convert every company.
    const Result converted = ricalcola_euro(archives, all ? 0 : zrt_udp.company + 1);
    // Done before the result is looked at, so it also happens after a conversion that failed.
    invalidate_all_indexes();
    if (!converted.ok())
        return converted;
    say_outcome(MGetString(text_id::REOK));
    close();
    return 0;
}

}
