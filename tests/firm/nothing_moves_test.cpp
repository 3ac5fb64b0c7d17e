// What was confirmed stays as it was confirmed: each field of every table, card and setting that documents,
// entries, movements and orders rest on is changed after them, one at a time.
#include "common/lists.h"
#include "database/archive.h"
#include "database/keys.h"
#include "database/transaction.h"
#include "norvo/accounting/journal/journal_card.h"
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
#include "norvo/warehouse/movement_prints.h"
#include "norvo/warehouse/prints/stock_list.h"
#include "records/DBAC.h"
#include "records/DBAG.h"
#include "records/DBCS.h"
#include "records/DBEF.h"
#include "records/DBFD.h"
#include "records/DBLI.h"
#include "records/DBLP.h"
#include "records/DBOR.h"
#include "records/DBRL.h"
#include "records/DBRO.h"
#include "records/DBRQ.h"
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
    {id("TBCM"), {"CMDE"}, Moves::words, "a reason bears its name"},
    {id("TBRV"), {"RVDE"}, Moves::words, "a register bears its name"},
    {id("TBTD"), {"TDNC"}, Moves::figures, "so many copies are printed from now on"},
    {id("TBVA"), {"VAab"}, Moves::words, "the currency's sign"},
    {id("DBSK"), {"PCDE"}, Moves::words, "an account bears its name"},
    {id("DBCF"), {"CFDE", "CFlo", "CFte", "CFCB", "CFAG"}, Moves::words,
        "registers and schedules say how to find him now"},
    {id("DBCF"), {"CFuu", "CFcf", "CFCI", "CFPV"}, Moves::words,
        "what the document doesn't hold is the card's"},
    {id("DBCF"), {"CFCR"}, Moves::figures, "his balance goes along to the other summary account"},
    {id("DBAG"), {"AGDE", "AGFO"}, Moves::words, "an agent bears his name"},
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
        agree_on_prices();
        write_documents();
        write_entries();
        write_card_of("FARC", "F00004", "9");  // with its mirror
        write_card_of("FVC", bar, "95");
        before = everything();
    }

    // An agent, and prices of every kind for the hotel.
    static void agree_on_prices()
    {
        Record<DBAG::Stored> agent;
        EXPECT_GT(
            add_card(agent.set(DBAG::agent, "A1").set(DBAG::AGDE, "Marta").set(DBAG::commission, 5)), 0);
        Record<DBLI::Stored> list;
        EXPECT_GT(add_card(list.set(DBLI::LINR, 1).set(DBLI::description, "Alberghi")), 0);
        for (const char* code : {"MAC", "ZUC"}) {
            Record<DBLP::Stored> price;
            price.set(DBLP::price_list, 1).set(DBLP::article, find_record(DBMG::by_code(code)).id);
            EXPECT_GT(store_record(price.set(DBLP::price, euro(20)), 0), 0);
        }
        WholeCard<DBCS::Stored, DBRL::Stored> of_class;
        of_class.head.set(DBCS::CSnu, 1).set(DBCS::CScf, hotel);
        of_class.rows.emplace_back().set(DBRL::RLar, "TAZ").set(DBRL::RLsc, "10");
        EXPECT_GT(add_card(of_class), 0);
        WholeCard<DBAC::Stored, DBRQ::Stored> agreement;
        agreement.head.set(DBAC::ACCD, "ACC").set(DBAC::ACda, march(1)).set(DBAC::ACal, march(31));
        agreement.rows.emplace_back()
            .set(DBRQ::article, "ZUC")
            .set(DBRQ::quantity, 50)
            .set(DBRQ::sale_price, euro(21));
        EXPECT_GT(add_card(agreement), 0);
        change(DBCF::by_code(hotel), [](auto& card) { card.set(DBCF::CFli, 1).set(DBCF::CFAG, "A1"); });
    }
    void write_card_of(std::string_view reason, std::string_view party, std::string_view document)
    {
        Sheet sheet(archive(DBPN::code));
        sheet.card.start_new(DBPN::invoice);
        CardLogic& card = sheet.fields();
        const auto enter = [](FormValues& values, auto& of, const auto& field, const auto& value) {
            values.set(field, value);
            EXPECT_EQ(of.typed(field), 0);
        };
        enter(card, card, DBPN::date, march(15));
        enter(card, card, DBPN::reason, reason);
        enter(card, card, journal::MOCF, party);
        enter(card, card, DBPN::document, document);
        Row& row = card.rows().add();
        enter(row, row, journal::line_account, party == bar ? "40.01.001" : "30.01.001");
        enter(row, row, DBRN::taxable, Dec(800));
        enter(row, row, DBRN::vat_code, "22");
        EXPECT_EQ(sheet.card.check([](std::int32_t) { return true; }), 0) << reason;
        EXPECT_GT(sheet.card.save(), 0) << reason;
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
    std::string everything() { return papers() + movements(); }
    std::string movements()
    {
        printed.pages.clear();
        for (const auto& movement : scan(DBMV::by_number()))
            print_one_mv(movement.id, WithSummary::no);  // which tells into which accounts it belongs today
        return printed.text();
    }
    std::string papers()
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
        LIMG::Options layers;
        layers.kind = LIMG::Kind::valued;
        layers.method = LIMG::Method::layers;
        EXPECT_GE(StockListPanel().run(layers), 0);
        return printed.text() + all + agreed_in_orders() + stored_in<DBEF::Stored>()
            + stored_in<DBFD::Stored>();
    }
    // Their VAT and payment are still open, and follow the tables.
    static std::string agreed_in_orders()
    {
        std::string all;
        for (const auto& row : scan(DBRO::by_head()))
            all += row[DBRO::article] + ' ' + row[DBRO::quantity].typed().text() + ' '
                + row[DBRO::price].euro.text() + ' ' + row[DBRO::discount] + ' '
                + row[DBRO::evaded].typed().text() + '\n';
        return all;
    }
    // Bills and deferred VAT, a field a line.
    template <class Of> static std::string stored_in()
    {
        std::string all;
        for (const auto& card : scan(KeyValue<Of>()))
            for (const Field& field : database::find_archive(Of::code)->fields) {
                all += code_text(Of::code) + ' ' + code_text(field.id) + ' ';
                for (const std::byte byte : field.in(card.bytes()))
                    all += std::to_string(static_cast<int>(byte)) + '.';
                all += '\n';
            }
        return all;
    }
    // As if somebody corrected a word in each.
    static void save_all_again()
    {
        for (const auto& head : all(DBDF::by_internal_number()))
            save_again<Document>(head[DBDF::internal_number]);
        for (const auto& head : all(DBMV::by_number()))
            if (!head[DBMV::automatic])
                save_again<WholeCard<DBMV::Stored, DBRM::Stored>>(head[DBMV::number]);
        for (const auto& head : all(DBOR::by_internal_number()))
            save_again<WholeCard<DBOR::Stored, DBRO::Stored>>(head[DBOR::internal_number]);
        for (const auto& head : all(DBPN::by_number())) {
            JournalEntry entry;
            EXPECT_GE(read_entry(head[DBPN::number], entry), 0);
            EXPECT_GT(write_entry(entry), 0) << head[DBPN::reason];
        }
    }
    template <class Card> static void save_again(std::int32_t number)
    {
        Card card;
        EXPECT_GE(read_card(number, card), 0);
        EXPECT_GT(put_card(card), 0) << number;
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
    std::set<std::string> change_fields(Code code, std::int32_t number);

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
    for (const auto& [code, key] : cards) {
        const std::int32_t number = ZRTKey2RecID(code, 1, key_bytes(key));
        EXPECT_GT(number, 0) << code_text(code) << ' ' << key;
        refused.merge(change_fields(code, number));
    }
    return refused;
}

std::set<std::string> NothingMoves::change_fields(Code code, std::int32_t number)
{
    std::set<std::string> refused;
    int corrected = 0;
    const archinfo& table = archive(code);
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
        save_all_again();
        expect_no_move(code, code_text(item.id), everything());
        ++corrected;
    }
    EXPECT_GT(corrected + static_cast<int>(refused.size()), 0) << code_text(code);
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

TEST_F(NothingMoves, when_a_warehouse_a_carrier_or_a_fee_is_changed)
{
    static_cast<void>(change_each({{id("TBMA"), "01"}, {id("TBTC"), "01"}, {id("TBVE"), "01"},
        {id("TBSC"), "S1"}, {id("TBQA"), "20"}, {id("TBQC"), "PROF"}}));
}

TEST_F(NothingMoves, when_an_article_is_changed)
{
    expect_among(change_each({{id("DBMG"), "TAZ"}, {id("DBMG"), "BAR"}}), {"DBMG MGEM"});
}

TEST_F(NothingMoves, when_a_customer_a_supplier_or_an_agent_is_changed)
{
    static_cast<void>(change_each({{id("DBCF"), "C00003"}, {id("DBCF"), "F00005"}, {id("DBAG"), "A1"}}));
}

TEST_F(NothingMoves, when_a_price_that_was_agreed_is_changed)
{
    change_fields(DBLI::code, find_record(DBLI::by_number(1)).id);
    change_fields(DBCS::code, find_record(DBCS::by_partner(hotel)).id);
    change_fields(DBAC::code, find_record(DBAC::by_code("ACC")).id);
    for (const auto& price : all(DBLP::by_list(1))) {
        const Transaction undone;
        change(DBLP::by_list(1, price[DBLP::article]), [](auto& now) { now.set(DBLP::price, euro(99)); });
        save_all_again();
        expect_no_move(DBLP::code, "price", everything());
    }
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
    const std::string usual_papers = papers();  // movements show values with the company's decimals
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
        const std::string after = papers();
        if (panel.options.quantity_subtotals != usual.quantity_subtotals
            || panel.options.euro_decimals != usual.euro_decimals)
            continue;  // documents end with one line more; all amounts are shown with the company's decimals
        // Fewer decimals leave zeros away, and cut no price.
        EXPECT_EQ(difference(without_zeros(usual_papers), without_zeros(after)), "") << "option " << changed;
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
