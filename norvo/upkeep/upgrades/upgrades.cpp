#include "norvo/upkeep/upgrades/upgrades.h"

#include "common/lists.h"
#include "common/upgrades.h"
#include "database/entry_facts.h"
#include "database/postings/identity.h"
#include "kt4/files/file.h"
#include "norvo/accounting/banks.h"
#include "norvo/orders/order_verification.h"
#include "norvo/session/alerts.h"
#include "norvo/session/company_records.h"
#include "norvo/session/paths.h"
#include "norvo/session/program_options.h"
#include "norvo/session/records.h"
#include "norvo/session/status.h"
#include "norvo/trade/listed_prices.h"
#include "norvo/upkeep/archive_import.h"
#include "norvo/upkeep/arrived_stock.h"
#include "norvo/upkeep/upgrades/notes.h"
#include "norvo/upkeep/upgrades/versions.h"
#include "norvo/warehouse/inventory_adjustment.h"
#include "records/DBBZ.h"
#include "records/DBMG.h"
#include "records/DBMV.h"
#include "records/TBCM.h"
#include "records/TBMA.h"
#include "records/TBXE.h"
#include "rules/deposits.h"

#include <filesystem>
#include <functional>
#include <utility>

namespace norvo {

using Done = Bit<CMMN::Stored>;

// In the session that the calls go through.
static Result mark_as_done(const Done& done)
{
    Record<CMMN::Stored> common;
    if (const Result read = ZRTUpdate_Local_CmmnData(common.bytes()); !read.ok())
        return read;
    return ZRTWrite_CmmnData(common.set(done).bytes());
}

static Result note_as_done(const Done& done)
{
    const ProgramSession session(zrt_udp.company + 1);
    return session.result().ok() ? mark_as_done(done) : session.result();
}

static Result run_whole(
    std::string_view title, const Done& done, const std::function<void(RecordWalk&)>& step)
{
    RecordWalk walk(title);
    walk.in_each_company([&] { step(walk); });
    walk.need(mark_as_done(done));
    return walk.commit();
}

// ---- Without a question

// Lists work out a document's state by themselves. What windows remembered was another version's.
static Result aggiorna_stato_in_dbdf()
{
    configure(configuration::lists, 0);
    turn(program_option::forget_places, true);
    if (apply_configuration)
        ignore(apply_configuration(), "only a comfort is lost");
    return note_as_done(CMMN::document_states_done);
}

static Result update_notes()
{
    OwnerList list;
    return run_whole("Aggiornamento Note...", CMMN::note_owners_done,
        [&](RecordWalk& walk) { update_notes_noscan(walk, list); });
}

// Articles of earlier versions call more committed, or on order, than their orders leave open. Who works with
// an article that can't be read is told there: here it would only keep him from his archive.
static Result verify_orders()
{
    PleaseWait window(MGetString(text_id::UGOR), get_num_in_file(DBMG::code));
    const ProgramSession session(1);
    Result result = session.result();
    for (int company = 1; result.ok() && company <= common_data()[CMMN::companies]; ++company) {
        result = ZRTClientSetCurrentAzienda(company);
        if (result.ok())
            result = verifica_ordini({.corrects = true, .goes_on = [&] { return window.step(), true; }});
    }
    return result.ok() ? mark_as_done(CMMN::orders_verified) : result;
}

// What is made of earlier orders and delivery notes takes a corrected card, as it does of today's.
template <class Of>
static void compare_with_card(
    RecordWalk& walk, const TypedField<Of, std::string>& party, const Bit<Of>& as_on_card)
{
    walk.change<Of>(MGetString(Of::code), [&](RecordRef<Of>& head) {
        if (head[as_on_card])
            return false;
        const auto card = find_record(DBCF::by_code(head[party]));
        if (!card || !database::is_as_on_card<Of>(head, card))
            return false;
        head.set(as_on_card);
        return true;
    });
}

static void compare_parties(RecordWalk& walk)
{
    compare_with_card(walk, DBDF::party, DBDF::party_as_on_card);
    compare_with_card(walk, DBOR::party, DBOR::party_as_on_card);
}

static void compare_parties_of_quotes(RecordWalk& walk)
{
    compare_with_card(walk, DBOF::party, DBOF::party_as_on_card);
    compare_with_card(walk, DBAQ::party, DBAQ::party_as_on_card);
}

// Their VAT stays as it was reckoned when somebody names other reasons in the fixed codes.
static void keep_reason_kinds(RecordWalk& walk)
{
    const auto fixed_codes = record_by_id<TBXF::Stored>(walk.company());
    walk.need(fixed_codes.failed() ? fixed_codes.result : Result());
    walk.change<DBPN::Stored>(MGetString(DBPN::code), [&](RecordRef<DBPN::Stored>& head) {
        if (head[DBPN::keeps_reason_kind])
            return false;
        database::keep_reason_kind(head, fixed_codes);
        return true;
    });
}

// Of entries that somebody has moved to another month.
static void check_vat_dates(RecordWalk& walk)
{
    walk.change<DBPN::Stored>(MGetString(DBPN::code), database::take_vat_along);
}

// They never held for want of a last day, and would begin by themselves now, long forgotten.
static void end_open_offers(RecordWalk& walk)
{
    walk.change<DBMG::Stored>(MGetString(DBMG::code), [](RecordRef<DBMG::Stored>& article) {
        bool has_ended = false;
        for (const auto& [first, last] : {std::pair(DBMG::sale_offer_from, DBMG::sale_offer_to),
                 std::pair(DBMG::purchase_offer_from, DBMG::purchase_offer_to)})
            if (!article.blank(first) && article.blank(last)) {
                article.set(first, 0);
                has_ended = true;
            }
        return has_ended;
    });
}

// Nothing told prices that a list's rule had made from typed ones.
static void tell_prices_by_rule(RecordWalk& walk)
{
    const CompanyLists lists;
    walk.change<DBLP::Stored>(MGetString(DBMG::code), [&](RecordRef<DBLP::Stored>& listed) {
        const auto article = record_by_id<DBMG::Stored>(listed[DBLP::article]);
        const auto made = lists.of(article).by_rule(listed[DBLP::price_list]);
        if (!made || !made->has(listed[DBLP::price]))
            return false;
        listed.set(DBLP::by_rule, true);
        return true;
    });
}

// Nothing said that articles begin with the stock that had come with them: a verification emptied it, and
// the movements that made it counted twice once they followed.
static void keep_arrived_stock(RecordWalk& walk)
{
    ArchiveStatus movements;
    Record<SYST::Stored> status;
    const Result known = read_archive_status(DBMV::code, movements);
    walk.need(known.ok() ? ZRTUpdate_Local_Systatus(status) : known);
    if (movements.records != 0)
        return;
    bool has_come = false;
    auto warehouses = scan(TBMA::by_code());
    for (const auto& warehouse : warehouses) {
        walk.say(MGetString(DBMG::code), get_num_in_file(DBMG::code));
        auto articles = scan(DBMG::by_code(), get_magaref_from_code(warehouse[TBMA::MACD]));
        for (auto& article : articles) {
            walk.step();
            if (!has_more_than_its_beginning(article))
                continue;
            begin_with_its_stock(article, status);
            walk.need(store_record(article));
            has_come = true;
        }
        walk.need(articles.result());
    }
    walk.need(warehouses.result());
    if (has_come)
        walk.need(note_stock_arrives());
}

// Nothing marked them. What somebody types with the same causal gets an accounting date from its card, and
// theirs have none. Whether a whole group was counted isn't known: each corrects its own deposit alone.
static void tell_corrections_of_counts(RecordWalk& walk)
{
    const auto fixed_codes = record_by_id<TBXF::Stored>(walk.company());
    walk.need(fixed_codes.failed() ? fixed_codes.result : Result());
    walk.change<DBMV::Stored>(MGetString(DBMV::code), [&](RecordRef<DBMV::Stored>& head) {
        const int kind = head[DBMV::kind];
        if (head[DBMV::corrects_count] || !head.blank(DBMV::accounting_date) || !head.blank(DBMV::party)
            || (kind != DBMV::load && kind != DBMV::unload))
            return false;
        const std::string deposit = head[kind == DBMV::load ? DBMV::to_deposit : DBMV::from_deposit];
        if (head[DBMV::causal] != causal_of_corrections(fixed_codes, deposit, kind))
            return false;
        head.set(DBMV::corrects_count);
        return true;
    });
}

// For goods that are paid now and fetched later.
static void add_sale_to_fetch(RecordWalk& walk)
{
    constexpr const char* code = "RIT";
    if (!walk.is_due(TBCM::code) || has_record(TBCM::by_code(code)))
        return;
    Record<TBCM::Stored> causal;
    causal.set(TBCM::CMCD, code).set(TBCM::CMDE, "Vendita da ritirare").set(TBCM::CMme, lcmm::own);
    causal.set(TBCM::CMTP, lcmt::sale_to_fetch).set(TBCM::CMBF, true).set(TBCM::CMnt, lnat::trade);
    walk.note(TBCM::code, store_record(causal, 0));
}

// None was proposed for an account while its bank's numbers were short. One that its check digits deny stays.
template <class Of>
static void complete_cins(RecordWalk& walk, const TypedField<Of, std::string>& bank_code,
    const TypedField<Of, std::string>& number, const TypedField<Of, std::string>& check_digits,
    const TypedField<Of, std::string>& cin)
{
    walk.change<Of>(MGetString(Of::code), [&](RecordRef<Of>& account) {
        if (account.blank(number) || !account.blank(cin))
            return false;
        const auto bank = find_record(DBBA::by_code(account[bank_code]));
        const std::string digits = account[check_digits];
        const rules::Iban whole = rules::account_at(bank, account[number], digits);
        if (whole.cin == " " || whole.check_digits != digits)
            return false;
        account.set(cin, whole.cin);
        return true;
    });
}

// Cards fill the numbers of a bank, and settings keep the cents, only since they are asked to.
static void complete_banks_and_cents(RecordWalk& walk)
{
    walk.change<DBBA::Stored>(
        MGetString(DBBA::code), [](RecordRef<DBBA::Stored>& bank) { return fill_coordinates(bank); });
    complete_cins(walk, DBBZ::BZBA, DBBZ::BZCC, DBBZ::BZCH, DBBZ::BZCI);
    complete_cins(walk, DBCF::CFCB, DBCF::CFCC, DBCF::CFIC, DBCF::CFII);
    auto status = record_by_id<SYST::Stored>(walk.company());
    status.set(SYST::euro_decimals, 2);
    walk.need(store_record(status));
}

// Settlements took 1% where none stood, and so nobody could settle a quarter without interest.
static void tell_quarterly_interest(RecordWalk& walk)
{
    auto status = record_by_id<SYST::Stored>(walk.company());
    if (!status.blank(SYST::quarterly_interest))
        return;
    status.set(SYST::quarterly_interest, 1);
    walk.need(store_record(status));
}

// ---- Each with its question

static constexpr struct {
    Done done;
    Code question;
    const char* title;
    void (*step)(RecordWalk&);
} versions[] = {
    {CMMN::x71_done, id("XX71"), "Aggiornamento Dati x.7.1...", update_zrtdata_forx71},
    {CMMN::x74_done, id("XX74"), "Aggiornamento Dati x.7.4...", update_zrtdata_forx74},
    {CMMN::x77_done, id("XX77"), "Aggiornamento Dati x.7.7...", update_zrtdata_forx77},
    {CMMN::x78_done, id("XX78"), "Aggiornamento Dati x.7.8...", update_zrtdata_forx78},
    {CMMN::x79_done, id("XX79"), "Aggiornamento Dati x.7.9...", update_zrtdata_forx79},
};

// ---- After those, without a question

static constexpr struct {
    Done done;
    Code archive;  // under which a failure is noted
    void (*step)(RecordWalk&);
} later_steps[] = {
    {CMMN::parties_compared, DBDF::code, compare_parties},
    {CMMN::quotes_compared, DBOF::code, compare_parties_of_quotes},
    {CMMN::reason_kinds_kept, DBPN::code, keep_reason_kinds},
    {CMMN::vat_dates_checked, DBPN::code, check_vat_dates},
    {CMMN::open_offers_ended, DBMG::code, end_open_offers},
    {CMMN::listed_prices_told, DBLP::code, tell_prices_by_rule},
    {CMMN::arrived_stock_kept, DBMG::code, keep_arrived_stock},
    {CMMN::corrections_told, DBMV::code, tell_corrections_of_counts},
    {CMMN::fetched_sales_known, TBCM::code, add_sale_to_fetch},
    {CMMN::banks_completed, DBBA::code, complete_banks_and_cents},
    {CMMN::interest_told, SYST::code, tell_quarterly_interest},
};

std::int32_t check_data_up_to_date()
{
    const auto is_due = [](const Done& done) { return !common_data()[done]; };
    Result failed;
    const auto run = [&](const Result& result) { failed = failed.ok() ? result : failed; };
    if (is_due(CMMN::document_states_done))
        run(aggiorna_stato_in_dbdf());
    if (is_due(CMMN::note_owners_done))
        run(update_notes());
    bool refused = false;
    for (const auto& version : versions) {
        if (!is_due(version.done))
            continue;
        if (agreed(MGetString(version.question), MGetString(text_id::UGDO), MGetString(text_id::UGNO)))
            run(run_whole(version.title, version.done, version.step));
        else
            refused = true;
    }
    const auto run_later = [&](const Done& done, Code archive, const auto& step) {
        if (!is_due(done) || refused || !failed.ok())
            return;
        if (const Result result = step(); !result.ok())
            ignore(ZRTAdd_Internal_Err(id("UPGR"), result, archive, {}), "it is tried again");
    };
    run_later(CMMN::orders_verified, DBOR::code, verify_orders);
    for (const auto& later : later_steps)
        run_later(later.done, later.archive,
            [&] { return run_whole(MGetString(text_id::UGRE), later.done, later.step); });
    if (const Result read = ZRTUpdate_Local_CmmnData(zrt_udp.common); failed.ok())
        failed = read;
    ignore(tell_failure(failed, MGetString(text_id::UGFA)), "it is told");
    if (refused && failed.ok())
        GenericAlert(MGetString(text_id::UGCL), 0, id("cont"));
    return refused || !failed.ok() ? -1 : 0;
}

// ---- The balance-sheet items

void import_raggr_cee_xbrl(const std::string& file)
{
    ignore(tell_failure(import_balance_sheet_items(file), MGetString(text_id::UGCE)), "it is told");
}

std::int32_t do_auto_import_cee_xbrl()
{
    if (common_data()[CMMN::groupings_offered])
        return 0;
    const std::string file = program_folder() + "/RaggruppamentiCEExbrl.txt";
    std::error_code missing;
    const bool is_there = std::filesystem::is_regular_file(file, missing);
    if (is_there && get_permission(TBXE::code, right::create) == 0)
        return 0;  // somebody else will be asked
    if (is_there && agreed(MGetString(id("CE76")), MGetString(text_id::UGIM), MGetString(text_id::UGNI)))
        import_raggr_cee_xbrl(file);
    if (const Result noted = note_as_done(CMMN::groupings_offered); !noted.ok())
        Kt2Err(noted, CMMN::code, {}, 0);
    ignore(ZRTUpdate_Local_CmmnData(zrt_udp.common), "it is read again before it is written");
    return 0;
}

}
