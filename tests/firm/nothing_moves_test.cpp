// What was confirmed stays as it was confirmed: each field of every table, card and setting that documents,
// entries, movements and orders rest on is changed after them, one at a time.
#include "common/lists.h"
#include "database/archive.h"
#include "database/keys.h"
#include "database/transaction.h"
#include "norvo/accounting/journal_entry.h"
#include "norvo/accounting/prints/schedules.h"
#include "norvo/accounting/prints/statutory.h"
#include "norvo/accounting/prints/trial_balance.h"
#include "norvo/accounting/prints/vat_register.h"
#include "norvo/exchange/fatturapa.h"
#include "norvo/sales/document_print.h"
#include "norvo/session/field_text.h"
#include "norvo/upkeep/company_settings.h"
#include "norvo/upkeep/fixed_codes.h"
#include "norvo/warehouse/prints/stock_list.h"
#include "records/TBVA.h"
#include "tests/prints/printed.h"
#include "tests/sales/sales_fixture.h"

#include <set>
#include <sstream>

namespace norvo {
namespace {

enum class Moves { words, figures };

// What may follow a change, and why. All else stays, to the byte.
struct Follower {
    Code archive;
    std::set<std::string> fields;
    Moves moves;
    const char* reason;
};
const Follower followers[] = {
    {id("TBAI"), {"AIDE", "AIrn"}, Moves::words, "a law is quoted better; a refused file goes out again"},
    {id("TBPG"), {"CPDE"}, Moves::words, "the terms are worded better"},
    {id("TBRV"), {"RVDE"}, Moves::words, "a register bears its name"},
    {id("TBTD"), {"TDNC"}, Moves::figures, "so many copies are printed from now on"},
    {id("TBVA"), {"VAab"}, Moves::words, "the currency's sign"},
    {id("DBSK"), {"PCDE"}, Moves::words, "an account bears its name"},
    {id("DBCF"), {"CFDE", "CFlo", "CFte", "CFCB"}, Moves::words,
        "registers and schedules say how to find him now"},
    {id("DBCF"), {"CFuu", "CFcf", "CFCI", "CFPV"}, Moves::words,
        "what the document doesn't hold is the card's"},
    {id("DBCF"), {"CFCR"}, Moves::figures, "his balance goes along to the other summary account"},
    {id("DBMG"), {"MGDE", "MGBC", "_[l9"}, Moves::words,
        "the stock list and the file tell how to find it now"},
    {id("DBBZ"), {"BZBA", "BZCC", "BZCI", "BZCH"}, Moves::words,
        "who pays now must pay into the account that is there"},
    {id("DBBA"), {"BAAB", "BACA", "BAPI"}, Moves::words, "the same"},
};

class NothingMoves : public Sales {
protected:
    NothingMoves()
    {
        change(TBVA::by_code("US"), [](auto& dollar) { dollar.set(TBVA::VAEI, "1,25"_d); });
        write_documents();
        write_entries();
        before = everything();
    }

    static void with(
        std::string_view type, std::string_view party, const std::vector<Sold>& goods,
        const std::function<void(RecordRef<DBDF::Stored>)>& more = [](auto) {})
    {
        Document document = draft(type, 12, party, goods);
        more(document.head);
        static_cast<void>(confirmed(document));
    }
    static void write_documents()
    {
        const auto carried = [](auto head) { head.set(DBDF::transport, euro("15,00"_d)); };
        with("FT", bar, {{"MAC", 1}, {"ZUC", 3, "10"}}, carried);
        with("FT", town, {{"TAZ", 2}, {"ZUC", 10}}, [&](auto head) {
            carried(head);
            head.set(DBDF::reason, "FVSP");
        });
        with("FT", hotel, {{"TAZ", 4}}, [](auto head) {
            head.set(DBDF::currency, "US").set(DBDF::exchange_rate, "1,25"_d).set(DBDF::agent, "");
        });
        with("FT", hotel, {{"ZUC", 1}}, [](auto head) { head.set(DBDF::causal, "OMAG"); });
        with("NC", hotel, {{"TAZ", 1}}, carried);
        with("DT", bar, {{"TAZ", 2}}, carried);
    }
    static void write_entry_of(std::string_view reason, std::string party, std::string_view document,
        std::vector<VatRow> rows, int type = DBPN::invoice)
    {
        JournalEntry entry = new_entry(type, reason, march(15));
        entry.head.set(DBPN::document, document).set(DBPN::terms, type == DBPN::takings ? "" : "BB30");
        entry.party = std::move(party);
        entry.vat_rows = std::move(rows);
        EXPECT_GT(write_entry(entry).code, 0) << reason;
    }
    static void write_entries()
    {
        write_entry_of("FA", "F00005", "88", {{"31.02.005", "312,40"_d, "22D4", "68,73"_d}});
        write_entry_of(
            "FARM", "F00004", "7", {{"30.01.001", 1000, "22R", 220}, {"30.01.001", 100, "22", 22}});
        write_entry_of("FV", "C00002", "90", {{"40.01.001", 100, "N2.2", 0}, {"40.01.001", 50, "22", 11}});
        write_entry_of("CORR", "", "", {{"40.01.003", 100, "22", 22}}, DBPN::takings);
        JournalEntry paid = new_entry(DBPN::general, "INC", march(20));
        paid.rows = {{"14.01.001", "C00002", "2690", 40, 40}};
        EXPECT_GT(write_entry(paid).code, 0);
    }

    // All that has left the firm or stands in its books.
    std::string everything()
    {
        open_company();
        printed.pages.clear();
        std::string all;
        for (const auto& head : scan(DBDF::by_internal_number())) {
            Document document;
            EXPECT_GE(read_card(head.id, document), 0);
            EXPECT_EQ(print_document(document, find_record(TBTD::by_code(head[DBDF::type]))), 0);
            all += file_of(document);
        }
        for (int place = 1; register_at(place); ++place)
            EXPECT_TRUE(list_regiva({.place = place, .period = {march(1), march(31)}}).ok());
        list_bilver({.dates = {{}, march(31)}});
        listcfpa({}, Counterpart::customers);
        listcfpa({}, Counterpart::suppliers);
        EXPECT_GE(StockListPanel().run({}), 0);
        return printed.text() + all;
    }
    static std::string file_of(const Document& document)
    {
        InvoiceData invoice;
        fatturapa::Built built;
        if (!gather_invoice(document, invoice).ok()
            || !fatturapa::build(invoice, 1, fatturapa::Version::v1_2, built).ok())
            return {};
        std::ranges::replace(built.xml, '>', '\n');
        return built.xml;
    }

    // Amounts, which have decimals; words may have numbers.
    static std::string figures_of(const std::string& text)
    {
        std::istringstream words(text);
        std::string figures;
        for (std::string word; words >> word;)
            if (word.find(',') != word.npos && is_digit(word.back()) && is_digit(word.front()))
                figures += word + '\n';
        return figures;
    }
    void expect_no_move(Code changed, const std::string& field, const std::string& now)
    {
        const auto follower = std::ranges::find_if(followers,
            [&](const Follower& one) { return one.archive == changed && one.fields.contains(field); });
        const bool may_differ = follower != std::end(followers);
        if (may_differ && follower->moves == Moves::figures)
            return;
        EXPECT_EQ(may_differ ? difference(figures_of(before), figures_of(now)) : difference(before, now), "")
            << code_text(changed) << ' ' << field;
    }

    std::set<std::string> change_each(std::initializer_list<std::pair<Code, const char*>> cards);

    // The first lines that differ.
    static std::string difference(const std::string& before, const std::string& after)
    {
        std::istringstream one(before), other(after);
        std::string a;
        std::string b;
        do {
            a.clear();
            b.clear();
            std::getline(one, a);
            std::getline(other, b);
        } while (a == b && (one || other));
        return a == b ? "" : "\n  " + a + "\n  " + b;
    }

    Printed printed;
    std::string before;
};

// ---- Another value, of any type

std::string another_code(Code archive, const std::string& than)
{
    const database::Archive& table = *database::find_archive(archive);
    const auto& code = database::key_of(table, 1).segments[0];
    std::vector<std::byte> record(table.length);
    std::string other = than;
    database::Walk walk(archive, 1, {}, {}, 0);
    while (other == than && walk.next(record) != 0)
        other = field_text(std::span(record).subspan(code.offset, code.length));
    return other;
}

void alter(FormValues& form, Code archive, const Kt2DataItem& item)
{
    const FieldId field(item.id);
    const auto& references = database::find_archive(archive)->references;
    const auto reference = std::ranges::find(references, item.offset, &database::Reference::offset);
    if (item.type == item_type::text && reference != references.end())
        form.set_text(field, another_code(reference->archive, form.text(field)));
    else if (item.type == item_type::text)
        form.set_text(field, form.text(field) == "7" ? "8" : "7");
    else if (item.type == item_type::fixed)
        stored::As<Dec>::write(form.value(field), stored::As<Dec>::read(form.value(field)) + 1);
    else if (item.length > 8)
        stored::As<rules::LireEuro>::write(
            form.value(field), sum(stored::As<rules::LireEuro>::read(form.value(field)), euro(1)));
    else
        form.set_number(field, form.number(field) == 1 ? 2 : 1);
}

}

// Each field of these cards, as a person would; answers those that were refused.
std::set<std::string> NothingMoves::change_each(std::initializer_list<std::pair<Code, const char*>> cards)
{
    std::set<std::string> refused;
    int corrected = 0;
    for (const auto& [code, key] : cards) {
        const archinfo& table = archive(code);
        const std::int32_t number = ZRTKey2RecID(code, 1, key_bytes(key));
        EXPECT_GT(number, 0) << code_text(code) << ' ' << key;
        for (const Kt2DataItem& item : table.layout) {
            const Transaction undone;
            Sheet sheet(table);
            EXPECT_EQ(sheet.card.show(number), 0);
            EXPECT_GE(sheet.card.edit(), 0);
            if (!sheet.fields().has(item.id) || !sheet.fields().allowed(item.id))
                continue;
            alter(sheet.fields(), code, item);
            if (refuses(sheet.card.field_changed(item.id))
                || sheet.card.check([](std::int32_t) { return true; }) != 0 || !sheet.card.save().ok()) {
                refused.insert(code_text(code) + ' ' + code_text(item.id));
                continue;
            }
            sheet.card.leave();
            expect_no_move(code, code_text(item.id), everything());
            ++corrected;
        }
    }
    EXPECT_GT(corrected, 20);
    return refused;
}

static void expect_among(const std::set<std::string>& refused, std::initializer_list<const char*> wanted)
{
    for (const char* field : wanted)
        EXPECT_TRUE(refused.contains(field)) << field;
}

TEST_F(NothingMoves, when_a_table_of_the_ledger_is_changed)
{
    const auto refused
        = change_each({{id("TBAI"), "22"}, {id("TBAI"), "22D4"}, {id("TBAI"), "N2.2"}, {id("TBPG"), "RB3060"},
            {id("TBCC"), "FV"}, {id("TBCC"), "INC"}, {id("TBRV"), "V1"}, {id("DBSK"), "40.01.001"}});
    expect_among(refused, {"TBCC CATI", "TBCC CApa", "TBCC CAGI", "TBRV RVti"});
}

TEST_F(NothingMoves, when_a_table_of_trade_is_changed)
{
    const auto refused = change_each({{id("TBCM"), "VEN"}, {id("TBCM"), "INIZ"}, {id("TBTD"), "FT"},
        {id("TBVA"), "US"}, {id("TBDE"), "01"}, {id("DBBZ"), "BANCA"}, {id("DBBA"), "B00001"}});
    expect_among(refused, {"TBCM CMTP", "TBCM CMme"});
}

TEST_F(NothingMoves, when_an_article_or_a_customer_is_changed)
{
    expect_among(change_each({{id("DBMG"), "TAZ"}, {id("DBCF"), "C00003"}}), {"DBMG MGEM"});
}

namespace {

std::string without_zeros(const std::string& text)
{
    std::istringstream words(text);
    std::string all;
    for (std::string word; words >> word;) {
        if (word.find(',') != word.npos)
            word.erase(word.find_last_not_of("0,") + 1);
        all += word + '\n';
    }
    return all;
}

void alter(bool& option)
{
    option = !option;
}
void alter(std::int32_t& option)
{
    option = option == 1 ? 2 : 1;
}
void alter(std::string& option)
{
    option = option == "4" ? "10" : "4";
}
void alter(rules::LireEuro& option)
{
    option = sum(option, euro(1));
}
template <class Choice> void alter(Choice& option)
{
    if constexpr (std::is_enum_v<Choice>)
        option = static_cast<Choice>(static_cast<int>(option) == 1 ? 2 : 1);
}

}

TEST_F(NothingMoves, when_a_setting_is_changed)
{
    int options = 0;
    XAZI::Options().each([&](auto&) { ++options; });
    for (int changed = 0; changed < options; ++changed) {
        const Transaction undone;
        CompanySettings panel;
        panel.prepare();
        const XAZI::Options usual = panel.options;
        int place = 0;
        panel.options.each([&](auto& option) {
            if (place++ == changed)
                alter(option);
        });
        if (panel.refusal().code != 0 || !panel.run(panel.options).ok())
            continue;
        const std::string after = everything();
        if (panel.options.quantity_subtotals != usual.quantity_subtotals
            || panel.options.euro_decimals != usual.euro_decimals)
            continue;  // documents end with one line more; all amounts are shown with the company's decimals
        // Fewer decimals leave zeros away, and cut no price.
        EXPECT_EQ(difference(without_zeros(before), without_zeros(after)), "") << "option " << changed;
    }
}

TEST_F(NothingMoves, when_a_fixed_code_is_changed)
{
    const archinfo& codes = archive(TBXF::code);
    for (const Kt2DataItem& item : codes.layout) {
        const Transaction undone;
        Record<TBXF::Stored> record(zrt_udp.fixed_codes);
        FormValues page(LockCard(codes, record.bytes()));
        alter(page, TBXF::code, item);
        if (check_fixed_code(page, item.id) != 0
            || !ZRTPutRecordFromRecID(TBXF::code, 1, record.bytes()).ok())
            continue;
        expect_no_move(TBXF::code, code_text(item.id), everything());
    }
}

}
