/*
 * Tests cards from their stored bytes up to what a user types. The first test passes a card with
 * rows straight through the write and read calls. Later ones work through a Sheet, where typing a
 * field runs the rules, and its answer and the neighbouring fields are compared. Tests with their
 * own makers install them before looking up the archive. The last test walks the registry over
 * stored cards and mistypes codes, comparing snapshots of the whole card.
 */
#include "norvo/cards/card.h"

#include "card_fixture.h"
#include "kt4/base/check.h"
#include "norvo/cards/field_checks.h"
#include "norvo/session/company_codes.h"
#include "norvo/session/field_text.h"
#include "norvo/session/unattended.h"
#include "records/DBCS.h"
#include "records/DBRL.h"
#include "records/TBLQ.h"
#include "records/TBZO.h"

namespace norvo {

TEST_F(Cards, a_program_writes_a_card_with_its_rows)
{
    static constexpr Field fields[] = {DBCS::CScf, DBCS::CSgr};
    static constexpr Field row_fields[] = {DBRL::RLct, DBRL::RLar, DBRL::RLsc, DBRL::RLpr};
    static constexpr ArchiveDef classes
        = {.code = id("DBCS"), .rows = id("DBRL"), .fields = fields, .row_fields = row_fields};
    const auto archive = make_archinfo(classes, {});
    Card card(*archive);
    // The second argument tells whether the card is to be added. False on a card without a record
    // is refused with -8765, true adds it below, and false fits again when the stored card is
    // rewritten.
    EXPECT_EQ(DBXWriteFiles(card, false, Writing::commit), -8765) << "it was never stored";
    store_text(DBCS::CSgr.in(card.bytes()), "RIV");
    for (const char* article : {"VITE", "DADO"})
        store_text(DBRL::RLar.in(card.add_row()), article);
    // A checking write answers like a real one but leaves the card new, so the commit that follows
    // still has to be an addition.
    EXPECT_EQ(RawDBXWriteFiles(card, true, 0, Writing::check), 0);
    EXPECT_TRUE(card.is_new());
    ASSERT_EQ(RawDBXWriteFiles(card, true, 0, Writing::commit), 0);
    ASSERT_GT(card.id(), 0);

    Card other(*archive);
    ASSERT_EQ(DBXReadFiles(other, card.id()), 0);
    ASSERT_EQ(other.rows(), 2);
    // Rows count from 1, so row 2 is the second one added, DADO.
    EXPECT_EQ(field_text(DBRL::RLar.in(other.row(2))), "DADO");
    // RLct was not filled above, yet it comes back as a space and not as a zero byte.
    EXPECT_EQ(DBRL::RLct.in(other.row(2))[0], std::byte {' '});
    other.remove_rows();
    // The rows were removed in memory; it takes this write to drop them from the database too.
    ASSERT_EQ(DBXWriteFiles(other, false, Writing::commit), 0);
    // A failed read must leave the card on the record it had, hence the look at its id afterwards.
    EXPECT_LT(DBXReadFiles(other, card.id() + 1), 0);
    EXPECT_EQ(other.id(), card.id());
    // This card still has its two rows in memory, so reading must replace them and not just add to
    // them.
    ASSERT_EQ(DBXReadFiles(card, card.id()), 0);
    EXPECT_EQ(card.rows(), 0);
    EXPECT_EQ(field_text(DBCS::CSgr.in(card.bytes())), "RIV");
}

TEST_F(Cards, a_printed_settlement_is_closed_and_its_copy_is_open)
{
    using namespace TBLQ;
    using namespace TBLQ::FM01;
    Sheet settlement(archive(id("TBLQ")));
    settlement.card.start_new();
    settlement.fields().set_number(LQst, 1);
    ASSERT_GT(settlement.card.save(), 0);
    ASSERT_EQ(settlement.card.show(1), 0);
    EXPECT_EQ(settlement.fields().lock_reason, -2328);
    // The copy starts with status 0 again. If it kept the 1 of its model, it would be locked from
    // the start.
    settlement.card.start_copy();
    EXPECT_EQ(settlement.fields().lock_reason, 0);
    EXPECT_EQ(settlement.number(LQst), 0);
}

TEST_F(Cards, a_makers_rules_hold_beside_those_of_its_class)
{
    struct Zone : CardLogic {
        void rules(Rules& r) override { r.copy_if_blank(TBZO::ZOCD, TBZO::ZODE); }
    };
    // A maker names the archive, builds its logic and adds further rules. One rule sits in the
    // class and one in the maker, so each result below shows that one source was heard.
    static constexpr ArchiveMaker makers[]
        = {{TBZO::code, []() -> std::unique_ptr<CardLogic> { return std::make_unique<Zone>(); },
            [](CardLogic&, Rules& r) { r.changed(TBZO::ZODE, [](CardLogic&) { return -4004; }); }}};
    install_archives(makers);
    Sheet zone(archive(TBZO::code));
    zone.card.start_new();
    EXPECT_EQ(zone.type(TBZO::ZODE, "Nord"), -4004);
    // The blank code is filled with the first two characters of the description: Nord gives No.
    EXPECT_EQ(zone.text(TBZO::ZOCD), "No");
}

TEST_F(Cards, what_follows_a_change_happens_although_a_rule_warns)
{
    // Being static, it can be named in the lambdas without a capture.
    static constexpr std::int32_t doubtful = -4004;
    // There is no class here, so both rules come from the maker. The warning is registered first
    // to show that the copy after it still runs.
    static constexpr ArchiveMaker makers[] = {{id("TBZO"), nullptr, [](CardLogic&, Rules& r) {
                                                   r.changed(TBZO::ZODE, [](CardLogic&) { return doubtful; });
                                                   r.copy_if_blank(TBZO::ZOCD, TBZO::ZODE);
                                               }}};
    install_archives(makers);
    Sheet zone(archive(id("TBZO")));
    zone.card.start_new();
    EXPECT_EQ(zone.type(TBZO::ZODE, "Nord"), doubtful);
    EXPECT_EQ(zone.text(TBZO::ZOCD), "No");
}

TEST_F(Cards, accounts_get_the_dots_of_their_levels)
{
    install_field_checks();
    set_current_hSEAU(1);
    set_current_hNMAS(2);
    // With 2 and 3 set here, the first dot follows two digits and the second three more: 0100012
    // becomes 01.000.12.
    set_current_hNCON(3);
    // Left as typed are accounts that have dots already, begin with a letter, end before the
    // second level is full, or run to ten digits, and the empty one.
    const std::pair<const char*, const char*> cases[]
        = {{"0100012", "01.000.12"}, {"01000", "01.000"}, {"01.000.1", "01.000.1"}, {"C000012", "C000012"},
            {"0100", "0100"}, {"0100012345", "0100012345"}, {"", ""}};
    for (const auto& [typed, expected] : cases) {
        constexpr int account = 32;
        std::string text = typed;
        CKFieldAdjust(account, text);
        EXPECT_EQ(text, expected);
    }
}

namespace {

class StoredCards : public Cards {
protected:
    StoredCards()
        : Cards("billed")
    {
    }

    // All that its forms and rows hold.
    static std::string held(const OpenCard& card)
    {
        // A bar ends every value, so text that moves to a neighbour is noticed: AB and nothing
        // give AB||, A and B give A|B|.
        std::string all;
        const auto add = [&all](const FormValues& values, const forms::Form& form) {
            for (const Kt2DataItem& item : form.items)
                if (values.has(item.id))
                    all += std::string(as_text(values.value(item.id))) + '|';
        };
        for (const CardForms::Part& part : card.forms().parts()) {
            if (!part.rows)
                add(*card.logic, part.definition);
            else
                for (const Row& row : *part.rows)
                    add(row, part.definition);
        }
        return all;
    }
    // Answers how many of its codes were refused.
    static int mistype_all(OpenCard& card)
    {
        int refused = 0;
        for (const CardForms::Part& part : card.forms().parts())
            for (std::size_t i = 0; i < part.definition.fields.size(); ++i) {
                // Fields and items run in parallel: the same index gives the lookup of a field and
                // its id and type.
                const Kt2DataItem& item = part.definition.items[i];
                FormValues& values = part.rows ? static_cast<FormValues&>((*part.rows)[1]) : *card.logic;
                if (!part.definition.fields[i].lookup || item.type != item_type::text || !values.has(item.id))
                    continue;
                // Taken anew for each field, because a code accepted earlier may have changed the
                // card for good.
                const std::string before = held(card);
                const std::string text = values.text(item.id);
                values.set_text(item.id, "?!");
                const std::int32_t answer
                    = part.rows ? (*part.rows)[1].typed(item.id) : card.field_changed(item.id);
                // An accepted code may fill other fields, so the comparison is left out and the
                // code stays.
                if (answer == 0 || warns(answer))
                    continue;
                // Just this one field is put back. Whatever else the refused code had touched
                // would show up as a difference.
                values.set_text(item.id, text);
                EXPECT_EQ(held(card), before) << code_text(card.archive.code) << ' ' << code_text(item.id);
                ++refused;
            }
        card.leave();
        return refused;
    }
    static std::string_view as_text(std::span<const std::byte> bytes)
    {
        return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
    }

    Unattended desk;
};

}

// The form gives the field its former text back, and nobody types that again.
TEST_F(StoredCards, a_code_that_nobody_knows_changes_no_other_field)
{
    int refused = 0;
    for (const auto& archive : zrt_udp.registry) {
        if (!archive->definition->card_member)
            continue;
        OpenCard card(*archive);
        // Numbers without a card, and cards that refuse to be edited, are passed over.
        for (std::int32_t record = 1; record <= 10; ++record)
            if (card.show(record).ok() && card.edit().ok())
                refused += mistype_all(card);
    }
    // Without a minimum the test would also pass if no code were refused and nothing compared.
    EXPECT_GT(refused, 50);
}

}
