/*
 * Works through the cards of the tables as a person would: a Sheet opens a card, fields are typed
 * or chosen, and the card is checked, saved and shown again. The tests compare the answers of the
 * fields, the stored bytes and what the card shows after the way through the database. Records
 * that another field or level refers to have to be stored first, or the typing is refused. Some
 * tests store records directly, past the card, when only its later behaviour matters.
 */
#include "database/postings/postings.h"
#include "norvo/cards/card.h"

#include "card_fixture.h"
#include "common/accounts.h"
#include "common/errors-accounting.h"
#include "common/errors-sales.h"
#include "common/errors.h"
#include "common/lists.h"
#include "common/stock.h"
#include "database/records.h"
#include "kt4/base/date.h"
#include "kt4/base/memory.h"
#include "norvo/cards/keys.h"
#include "norvo/cards/list_window.h"
#include "norvo/cards/shown_fields.h"
#include "norvo/session/columns.h"
#include "norvo/session/field_text.h"
#include "records/DBOR.h"
#include "records/DBSK.h"
#include "records/TBCM.h"
#include "records/TBCT.h"
#include "records/TBNC.h"
#include "records/TBPG.h"
#include "records/TBRV.h"
#include "records/TBTD.h"
#include "records/TBUT.h"
#include "records/TBXE.h"
#include "records/TBXF.h"
#include "rules/document_numbers.h"
#include "rules/due_dates.h"

#include <variant>

namespace norvo {

// Adds to the fixture a short way to enter a whole record through its card.
class Tables : public Cards {
protected:
    // Types the values in the order given, so a field that depends on another must come after it.
    // A refused value fails the test with the field's code, and the number of the saved record is
    // returned for later use.
    std::int32_t add(Code table, std::initializer_list<std::pair<Field, std::string>> values)
    {
        Sheet entry(archive(table));
        entry.card.start_new();
        for (const auto& [field, text] : values)
            EXPECT_EQ(entry.type(field, text), 0) << code_text(field.id);
        EXPECT_EQ(entry.card.check(), 0);
        const Result saved = entry.card.save();
        EXPECT_GT(saved, 0);
        return saved;
    }
};

// Distinct values that every kind of field can hold.
static std::vector<std::byte> filled_record(const archinfo& archive)
{
    std::vector<std::byte> record(static_cast<std::size_t>(archive.record_length));
    // Letter and number run on from field to field, so neighbouring fields differ and a swap would
    // show. The first letter written is B, and after Z comes A.
    char letter = 'A';
    std::uint8_t number = 1;
    for (const Kt2DataItem& item : archive.layout) {
        const auto value = std::span(record).subspan(item.offset, item.length);
        for (std::byte& byte : value)
            if (item.type == item_type::text)
                byte = std::byte(letter = letter == 'Z' ? 'A' : letter + 1);
        // Numbers get just their lowest byte, from 1 to 100, so they are small and positive; the
        // bytes above stay 0.
        if (item.type != item_type::text && item.type != item_type::fixed)
            value[0] = std::byte(number = number % 100 + 1);
        // A fixed item of more than two bytes begins with 2 and has the number in its second byte;
        // a shorter one stays 0.
        if (item.type == item_type::fixed && item.length > 2) {
            value[0] = std::byte {2};
            value[1] = std::byte(number = number % 100 + 1);
        }
    }
    return record;
}

TEST_F(Tables, every_card_saved_unchanged_keeps_every_byte)
{
    // A user's own logic would put the made-up bytes of his rights in order.
    static constexpr ArchiveMaker plain_user[] = {{id("TBPU"), nullptr, [](CardLogic&, Rules&) {}}};
    install_archives(plain_user);
    for (const auto& archive : zrt_udp.registry) {
        if (database::has_postings(archive->code))  // they refuse made-up bytes, or put them in order
            continue;
        const std::string name = code_text(archive->code);
        auto before = filled_record(*archive);
        const Result stored = ZRTPutRecordFromRecID(archive->code, 0, before);
        ASSERT_GT(stored, 0) << name;
        // Reads the record back over the made-up one, so that the comparison starts from what the
        // database holds and not from what was passed to it.
        ASSERT_GE(ZRTGetRecordFromRecID(archive->code, stored, before), 0);
        Sheet opened(*archive);
        // Nothing is typed between show and save, so a difference afterwards was made by the card.
        ASSERT_EQ(opened.card.show(stored), 0) << name;
        ASSERT_GE(opened.card.edit(), 0) << name;
        ASSERT_GT(opened.card.save(), 0) << name;
        std::vector<std::byte> after(before.size());
        ASSERT_GE(ZRTGetRecordFromRecID(archive->code, stored, after), 0);
        // In a card with rows the read-only fields are worked out anew from rows that don't exist
        // here. Their new bytes are copied into the expected record, which takes them out of the
        // comparison.
        for (const Kt2DataItem& item : archive->layout)  // the totals of its rows: it has none
            if (opened.card.forms().rows() && is_only_read(opened.card, item.id))
                std::ranges::copy(
                    std::span(after).subspan(item.offset, item.length), before.begin() + item.offset);
        // The first 26 bytes are left out of the comparison.
        constexpr std::size_t header = 26;
        for (std::size_t i = header; i < before.size(); ++i)
            ASSERT_EQ(after[i], before[i]) << name << " byte " << i;
    }
}

TEST_F(Tables, fields_refuse_what_does_not_fit)
{
    // The cases lean on these records: category and nomenclature 01 are there as the upper level,
    // and the two accounts exist.
    add(id("TBCT"), {{TBCT::CTCD, "01"}, {TBCT::CTDE, "Utensili"}, {TBCT::CTRI, "10+5"}});
    add(id("TBNC"), {{TBNC::NCCD, "01"}, {TBNC::NCDE, "Animali vivi"}});
    for (const char* account : {"01.100", "04.001.2"})
        ASSERT_TRUE(store_record(Record<DBSK::Stored>().set(DBSK::code_of_account, account), 0).ok());
    // This account is also among the fixed codes, and the case that types it into CTVP expects a
    // refusal.
    store_text(TBXF::FXC1.in(std::span<std::byte>(zrt_udp.fixed_codes)), "04.001.2");
    ASSERT_GT(ZRTPutRecordFromRecID(id("TBXF"), 0, zrt_udp.fixed_codes), 0);
    // The type is the level at which the entry is started. 01AB is refused at level 1 and accepted
    // at level 2, because 01 exists; 02AB is refused there, as 02 doesn't. An answer of 0 means
    // that the field took the value.
    const struct {
        const char* table;
        const char* field;
        std::variant<const char*, int> typed;
        std::int32_t answer;
        int type = 1;
    } cases[] = {
        {"TBCT", "CTCD", "02", -2073, 2},
        {"TBCT", "CTCD", "01AB", -2026},
        {"TBCT", "CTCD", "01", -2018},
        {"TBCT", "CTCD", "02AB", -2110, 2},
        {"TBCT", "CTCD", "01AB", 0, 2},
        {"TBCT", "CTRP", 999, 0},
        {"TBCT", "CTRP", 1000, -2187},
        {"TBCT", "CTVP", "01.100", -2183},
        {"TBCT", "CTVP", "04.001.2", -2186},
        {"TBNC", "NCCD", "0102", 0, 2},
        {"TBNC", "NCCD", "010221", -2015, 3},
        {"TBSC", "SCCD", "5A", -2115},
        {"TBSC", "SCCD", "A5", 0},
        {"TBSC", "SCSC", "101", -2062},
        {"TBTD", "TDNC", 0, -2330},
        {"TBTD", "TDNC", 99, 0},
        {"TBTD", "TDCM", "XXXX", -2015},
        {"TBPG", "CPnr", 13, refusal::too_many_instalments},
        {"TBPG", "CPSC", "=3", refusal::discount_not_percentage},
        {"TBPG", "CPSC", "2.5", 0},
        {"TBNC", "NCCD", "0102030405", refusal::nomenclature_too_long},
        {"TBXE", "XECD", "Z.1.1.1.1", -2185, 4},
        {"DBCF", "CFCR", 9, refusal::outside_1_to_5},
        {"TBRG", "CGCD", "01AB", -2110, 2},
        {"TBXE", "XECD", "A.", -2184},
        {"TBXE", "XECD", "A.I", -2025, 2},
        {"TBXE", "XECD", "A", 0},
        {"TBCC", "CAD1", "01.100", -2139},
        {"TBCC", "CAD1", "01.100.1", -2015},
    };
    for (const auto& c : cases) {
        // The table holds the codes as text, and four letters read from the first on make the
        // number that the program uses.
        const auto code = [](const char* text) { return load_big<Code>(text); };
        // A new card for each case, so nothing typed before can change the answer.
        Sheet entry(archive(code(c.table)));
        entry.card.start_new(c.type);
        // Numbers go in by choose and texts by type, as their fields expect.
        const std::int32_t answer = std::holds_alternative<int>(c.typed)
            ? entry.choose(code(c.field), std::get<int>(c.typed))
            : entry.type(code(c.field), std::get<const char*>(c.typed));
        EXPECT_EQ(answer, c.answer) << c.table << ' ' << c.field;
    }
}

TEST_F(Tables, a_category_marks_up_by_more_than_all_unless_that_is_a_part_of_the_price)
{
    for (const bool on_cost : {true, false}) {
        // Set before the card is opened. 150% on a cost of 100 gives a price of 250, but a margin
        // counted as a part of the price can't be larger than the price.
        xx_do_local_set({.markup_on_cost = on_cost});
        Sheet category(archive(id("TBCT")));
        category.card.start_new();
        EXPECT_EQ(category.type(TBCT::CTRI, "150"), on_cost ? 0 : refusal::margin_too_large);
    }
}

TEST_F(Tables, a_part_of_a_category_begins_like_the_whole)
{
    // The account has to be there before the category names it, or the typing would be refused.
    ASSERT_TRUE(store_record(Record<DBSK::Stored>().set(DBSK::code_of_account, "04.001.2"), 0).ok());
    add(id("TBCT"),
        {{TBCT::CTCD, "01"}, {TBCT::CTDE, "Utensili"}, {TBCT::CTRI, "10+5"},
            {TBCT::purchase_account, "04.001.2"}});
    Sheet part(archive(id("TBCT")));
    part.card.start_new(2);
    // Typing the code is enough: the discount and the account of 01 appear in the new part without
    // being entered.
    EXPECT_EQ(part.type(TBCT::CTCD, "01AB"), 0);
    EXPECT_EQ(part.text(TBCT::CTRI), "10+5");
    EXPECT_EQ(part.text(TBCT::purchase_account), "04.001.2");
}

TEST_F(Tables, an_entry_stays_while_others_stand_below_it)
{
    // Stored directly, past the card. CO01 stands below CO, while CP merely shares its first
    // letter.
    for (const char* code : {"CO", "CO01", "CP"})
        ASSERT_TRUE(store_record(Record<TBCT::Stored>().set(TBCT::CTCD, code), 0).ok());
    // Here the levels are parted by dots. Z.II stands beside Z.I although its text begins with it,
    // and Z.I has Z.I.1 below it.
    for (const char* code : {"Z", "Z.I", "Z.II", "Z.I.1"})
        ASSERT_TRUE(store_record(Record<TBXE::Stored>().set(TBXE::XECD, code), 0).ok());
    const struct {
        Code table;
        std::int32_t entry;
        // The records are looked up after the storing above, as their numbers are known only then.
        std::int32_t answer;
    } cases[] = {
        {TBCT::code, find_record(TBCT::by_code("CO")).id, refusal::has_lower_levels},
        {TBCT::code, find_record(TBCT::by_code("CO01")).id, 0},
        {TBCT::code, find_record(TBCT::by_code("CP")).id, 0},
        {TBXE::code, find_record(TBXE::by_code("Z")).id, refusal::has_lower_levels},
        {TBXE::code, find_record(TBXE::by_code("Z.I")).id, refusal::has_lower_levels},
        {TBXE::code, find_record(TBXE::by_code("Z.II")).id, 0},
    };
    // The question goes to the logic of the archive itself, and nothing is deleted, so the cases
    // don't disturb one another.
    for (const auto& [table, entry, answer] : cases)
        EXPECT_EQ(get_extra_proc(table)->may_delete(entry), answer) << code_text(table) << ' ' << entry;
}

TEST_F(Tables, a_copy_counts_its_own_protocols_and_documents)
{
    // The register has been used and printed today, so all three counters hold something that a
    // copy could wrongly take along.
    const auto counted = store_record(Record<TBRV::Stored>()
                                          .set(TBRV::RVCD, "X1")
                                          .set(TBRV::last_protocol, 4)
                                          .set(TBRV::last_date, today())
                                          .set(TBRV::printed_to, today()),
        0);
    Sheet of_register(archive(TBRV::code));
    ASSERT_TRUE(of_register.card.show(counted.code).ok());
    of_register.card.start_copy();
    for (const FieldId counter :
        {FieldId(TBRV::last_protocol), FieldId(TBRV::last_date), FieldId(TBRV::printed_to)})
        EXPECT_TRUE(of_register.fields().blank(counter)) << code_text(counter);

    // A count of 17 belongs to the original, and the copy starts at 0. The mark for borrowed
    // numbers is no count but a property of the type, so the copy keeps it. The codes X1 and X2
    // keep the two records apart.
    for (const std::int32_t last : {17, rules::borrows_numbers}) {
        const auto type = store_record(
            Record<TBTD::Stored>().set(TBTD::TDCD, last > 0 ? "X1" : "X2").set(TBTD::TDu1, last), 0);
        Sheet document(archive(TBTD::code));
        ASSERT_TRUE(document.card.show(type.code).ok());
        document.card.start_copy();
        EXPECT_EQ(document.fields()[TBTD::TDu1], last > 0 ? 0 : last);
    }
}

TEST_F(Tables, a_card_without_code_is_not_saved)
{
    Sheet entry(archive(id("TBZO")));
    entry.card.start_new();
    // The check already refuses the empty card, before any saving.
    EXPECT_EQ(entry.card.check(), -2019);
}

TEST_F(Tables, payment_terms_pack_their_instalments)
{
    using namespace TBPG;
    using namespace TBPG::FM01;
    Sheet terms(archive(id("TBPG")));
    terms.card.start_new();
    terms.type(CPCD, "3060");
    terms.type(CPDE, "30 e 60 giorni");
    terms.choose(CPTI, 2);
    // The first interval is left empty on purpose, and the next ones stand apart. Saving moves
    // them together: 30 and 60 come back in CPI1 and CPI2, and CPIb is empty.
    terms.choose(CPI2, 30);
    terms.choose(CPIb, 60);
    terms.choose(CPTC, 2);
    // Reads 1 before anything was entered here; the 3 chosen next must survive the saving.
    EXPECT_EQ(terms.number(CPIM), 1);
    terms.choose(CPIM, 3);
    terms.enter(CPQ1, rules::Dec(50));
    ASSERT_EQ(terms.card.check(), 0);
    const Result saved = terms.card.save();
    ASSERT_GT(saved, 0);
    ASSERT_EQ(terms.card.show(saved), 0);
    EXPECT_EQ(terms.number(CPI1), 30);
    EXPECT_EQ(terms.number(CPI2), 60);
    EXPECT_EQ(terms.number(CPIb), 0);
    EXPECT_EQ(terms.number(CPTC), 2);
    EXPECT_EQ(terms.number(CPIM), 3);

    // With the number of instalments given, a 0 in the first interval is a real value and stays in
    // its place, unlike the gap above.
    ASSERT_EQ(terms.card.edit(), 0);
    for (const auto& [field, number] : {std::pair(FieldId(CPnr), 3), {CPI1, 0}, {CPI2, 30}, {CPI3, 45}})
        terms.choose(field, number);
    // Saving an edited card answers with the same record number, so no second record was made.
    ASSERT_EQ(terms.card.save(), saved);
    ASSERT_EQ(terms.card.show(saved), 0);
    EXPECT_EQ(terms.number(CPI1), 0) << "the first is due at once";
    EXPECT_EQ(terms.number(CPI3), 45);
}

TEST_F(Tables, shares_of_payment_terms_come_to_the_whole)
{
    using namespace TBPG;
    // The shares are hundredths of a percent for three instalments. Small differences pass: 99.99,
    // 99.00 and 100.01. With 30 and 30 the third is open and can take the remaining 40, but 60 and
    // 60 already exceed the whole. Three shares that come to 90 are refused, as no open one is
    // left to take the rest.
    const struct {
        std::vector<int> hundredths;
        std::int32_t answer;
    } cases[] = {{{3333, 3333, 3333}, 0}, {{3300, 3300, 3300}, 0}, {{3000, 3000}, 0}, {{1667, 1667, 6667}, 0},
        {{}, refusal::shares_not_100}, {{5000, 6000, 1000}, refusal::shares_not_100},
        {{6000, 6000}, refusal::shares_not_100}, {{3000, 3000, 3000}, refusal::shares_not_100}};
    for (const auto& c : cases) {
        Sheet terms(archive(id("TBPG")));
        terms.card.start_new();
        terms.type(CPCD, "TERZI");
        terms.type(CPDE, "In tre parti");
        terms.choose(CPnr, 3);
        terms.choose(FM01::CPTC, lcpc::by_percentage);
        // Shares not listed stay untouched, which is how the cases leave the last one open.
        for (std::size_t i = 0; i < c.hundredths.size(); ++i)
            terms.enter(CPQ[i], rules::Dec(c.hundredths[i], 2));
        // The distance from the start of the table is the number of the case, shown when it fails.
        EXPECT_EQ(terms.card.check(), c.answer) << &c - cases;
    }
}

TEST_F(Tables, payment_terms_without_a_number_have_as_many_instalments_as_days)
{
    using namespace TBPG;
    // A 0 in front counts as an instalment due at once when the others follow without a gap: 0,
    // 30, 30 makes three. In 0, 30, 0, 60 there is a gap, and only the two real intervals remain.
    const struct {
        std::vector<int> typed;
        std::vector<int> stored;
    } cases[] = {{{0, 30, 30}, {0, 30, 30}}, {{30, 60}, {30, 60}}, {{0, 30, 0, 60}, {30, 60}}};
    for (const auto& c : cases) {
        Sheet terms(archive(id("TBPG")));
        terms.card.start_new();
        // The number of the case serves as the code, so the three records don't collide.
        terms.type(CPCD, std::to_string(&c - cases));
        terms.type(CPDE, "A rate");
        terms.choose(CPTI, lcpt::one_by_one);
        for (std::size_t i = 0; i < c.typed.size(); ++i)
            terms.choose(CPI[i], c.typed[i]);
        const Result saved = terms.card.save();
        ASSERT_GT(saved, 0);
        // Read from the stored bytes by the rules and not through the card, because documents use
        // the terms in that form.
        const rules::PaymentTerms read = payment_terms(record_by_id<Stored>(saved).bytes());
        EXPECT_EQ(read.instalments, std::ssize(c.stored));
        EXPECT_TRUE(std::ranges::equal(c.stored, std::span(read.intervals).first(c.stored.size())));

        terms.edit(saved);
        // Fills the first interval after those stored: for 30 and 60 that is the third. The number
        // of instalments must grow with it and not stay at what the first saving found.
        terms.choose(CPI[c.stored.size()], 30);
        ASSERT_EQ(terms.card.save(), saved);
        EXPECT_EQ(payment_terms(record_by_id<Stored>(saved).bytes()).instalments, read.instalments + 1);
    }
}

TEST_F(Tables, a_fiscal_year_counts_at_most_24_months)
{
    using namespace TBUT;
    // From 1 January 2026 to 31 December 2027 are exactly 24 months, and one day more is refused.
    // An end before the start has an answer of its own, and an end of 0 is accepted.
    const struct {
        int start;
        int end;
        std::int32_t answer;
    } cases[] = {
        {day_number(2026, 1, 1), day_number(2027, 12, 31), 0},
        {day_number(2026, 1, 1), day_number(2028, 1, 1), -2177},
        {day_number(2026, 1, 1), day_number(2025, 12, 31), -2176},
        {day_number(2026, 1, 1), 0, 0},
    };
    for (const auto& c : cases) {
        Sheet company(archive(id("TBUT")));
        company.card.start_new();
        // The start is set directly, without the checks of typing, so the answer is about the end
        // alone.
        company.fields().set_number(UTIC, c.start);
        EXPECT_EQ(company.choose(UTFC, c.end), c.answer) << c.end;
    }
}

TEST_F(Tables, their_windows_are_titled_with_the_company_alone)
{
    const std::span<std::byte> company = zrt_udp.company_record;
    store_text(TBUT::UTDE.in(company), "Ferramenta Bianchi");
    // The address is filled in too, to show that it doesn't get into the title.
    store_text(TBUT::UTin.in(company), "Via Roma 1");
    EXPECT_EQ(archive_title(archive(id("TBZO"))), "Zone - Ferramenta Bianchi");
}

TEST_F(Tables, a_document_type_keeps_the_name_of_its_layout)
{
    // The document type names this entry in TDCM, and an unknown one would be refused while
    // typing.
    ASSERT_TRUE(store_record(Record<TBCM::Stored>().set(TBCM::CMCD, "VEN"), 0).ok());
    const std::int32_t type = add(id("TBTD"),
        {{TBTD::TDCD, "FT"}, {TBTD::TDDE, "Fattura"}, {TBTD::TDCM, "VEN"}, {TBTD::FM01::TDST, "FATT"}});
    std::vector<std::byte> record = record_with_key(id("TBTD"), key_bytes("FT"));
    // The name is typed into a field of the form, but the record keeps it in TDla as a number made
    // of its four letters. Showing the card must turn it back into text.
    EXPECT_EQ(load_little<Code>(TBTD::TDla.in(std::span(record)).data()), id("FATT"));
    Sheet shown(archive(id("TBTD")));
    ASSERT_EQ(shown.card.show(type), 0);
    EXPECT_EQ(shown.text(TBTD::FM01::TDST), "FATT");
}

TEST_F(Tables, a_code_is_checked_and_named_by_its_display_word)
{
    add(id("TBCT"), {{TBCT::CTCD, "01"}, {TBCT::CTDE, "Utensili"}});
    const Sheet sheet(archive(id("TBOL")));
    // Items and display words are two lists in the same order, so the place of the item in the
    // first finds its word in the second.
    const auto item = std::ranges::find(sheet.form().items, id("OLCT"), &Kt2DataItem::id);
    const Kt2DisplayItem shown
        = sheet.form().display[static_cast<std::size_t>(item - sheet.form().items.begin())];
    std::array<std::byte, 6> code {};
    // The category 02 doesn't exist, and the display word alone is enough for from_edit to notice
    // it.
    EXPECT_EQ(from_edit("02", item_type::characters, shown, code), refusal::not_in_table);
    EXPECT_EQ(from_edit("01", item_type::characters, shown, code), 0);
    // With this value added to the display word the description is shown in place of the code:
    // Utensili, cut to six letters.
    constexpr Kt2DisplayItem decodes = 4 << 8;
    EXPECT_EQ(to_display(code, item_type::characters, shown | decodes), "Utensi");
}

TEST_F(Tables, an_entry_of_a_list_is_meant_before_those_that_go_on_from_it)
{
    // The state's type and display word come from the card's own columns, so the test reads the
    // entries as a list window does.
    const std::vector<IndexColumn> columns = fill_desclist_from_card(archive(DBOR::code));
    const auto state = std::ranges::find(
        columns, DBOR::state.id, [](const IndexColumn& column) { return column.item.id; });
    ASSERT_TRUE(state != columns.end());
    // Evaso is a whole entry and also the beginning of a longer one, and must mean the shorter.
    // The other two show that small letters and a mere beginning are enough when just one entry
    // fits.
    const std::pair<const char*, std::int32_t> cases[]
        = {{"Evaso", lors::evaded}, {"evaso in", lors::partly_evaded}, {"Conf", lors::confirmed}};
    for (const auto& [typed, place] : cases) {
        std::array<std::byte, 2> stored {};
        EXPECT_EQ(from_edit(typed, state->item.type, state->shown, stored), 0) << typed;
        EXPECT_EQ(load_little<std::int16_t>(stored.data()), place) << typed;
    }
}

}
