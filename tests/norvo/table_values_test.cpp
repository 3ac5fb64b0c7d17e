/*
 * Puts small hand-made records into the fixture's database and asks the functions of trade what
 * follows from them: instalments, rates, payment terms, prices, agreements and article codes. Most
 * of these answers depend on several records that name one another by code or record number, so
 * the order of the additions matters where a number is passed on. The last two tests also write to
 * the global state in zrt_udp, which the functions read besides the archives.
 */
#include "norvo/trade/table_values.h"

#include "card_fixture.h"
#include "kt4/base/memory.h"
#include "norvo/session/company_codes.h"
#include "norvo/session/field_text.h"
#include "norvo/trade/article_lookup.h"
#include "norvo/trade/discount_classes.h"
#include "records/DBAC.h"
#include "records/DBCF.h"
#include "records/DBCS.h"
#include "records/DBMG.h"
#include "records/DBRL.h"
#include "records/SYST.h"
#include "records/TBAI.h"
#include "records/TBPG.h"

namespace norvo {

using rules::Dec;

class TableValues : public Cards {
protected:
    // A record with these texts; what isn't named stays 0.
    template <std::size_t length> struct Record : std::array<std::byte, length> {
        // The base is set to zeros first, and the texts are then written over it. That is why a
        // field left out reads as 0, while one given as "" is stored as an empty text.
        Record(std::initializer_list<std::pair<Field, std::string>> texts)
            : std::array<std::byte, length>()
        {
            for (const auto& [field, text] : texts)
                store_text(at(field), text);
        }
        std::span<std::byte> at(const Field& field) { return field.in(std::span<std::byte>(*this)); }
        // For fields of two bytes; longer numbers are stored through at().
        void set(const Field& field, std::int16_t number)
        {
            store_little<std::int16_t>(at(field).data(), number);
        }
    };

    // Record number 0 asks for a new record. The number it gets is returned, since other records
    // may refer to it.
    static std::int32_t add(Code archive, ConstBytes record)
    {
        const Result added = ZRTPutRecordFromRecID(archive, 0, record);
        EXPECT_GT(added, 0) << code_text(archive);
        return added;
    }
};

TEST_F(TableValues, terms_make_the_instalments_of_a_document)
{
    Record<178> terms({{TBPG::CPCD, "3060"}});
    terms.set(TBPG::CPnr, 3);
    terms.set(TBPG::CPTI, 1);
    terms.set(TBPG::CPI1, 30);
    terms.set(TBPG::CPI2, 30);
    terms.set(TBPG::CPca, 8);
    Dec(30).store(terms.at(TBPG::CPQ1));
    Dec(30).store(terms.at(TBPG::CPQ2));
    Dec(40).store(terms.at(TBPG::CPQ3));
    std::vector<rules::Instalment> list;
    const auto document = static_cast<DayNumber>(day_number(2026, 1, 31));
    // The document comes to 1000 + 220.01 = 1220.01. Two shares of 30% are 366.003, rounded to
    // 366.00, and the last instalment takes what is left: 488.01, where 40% would give 488.00. So
    // the three always add up to the document.
    ASSERT_EQ(xx_fill_scadenze(document, {0, 1000}, {0, Dec(22001, 2)}, terms, list, 0), 3);
    const struct {
        int due;
        // The due dates are the ends of February, March and April; thirty days counted from 31
        // January would fall in March.
        int cents;
    } expected[] = {
        {day_number(2026, 2, 28), 36600}, {day_number(2026, 3, 31), 36600}, {day_number(2026, 4, 30), 48801}};
    for (std::size_t i = 0; i < 3; ++i) {
        EXPECT_EQ(list[i].due, expected[i].due);
        EXPECT_EQ(list[i].amount.euro, Dec(expected[i].cents, 2));
    }
}

TEST_F(TableValues, rates_and_terms_go_by_their_codes)
{
    Record<182> rate({{TBAI::AICD, "22"}});
    Dec(22).store(rate.at(TBAI::AIal));
    add(id("TBAI"), rate);
    add(id("DBCF"), Record<2176>({{DBCF::CFCD, "C00001"}, {DBCF::CFpg, "3060"}}));
    Dec found;
    PercIva("22", found);
    EXPECT_EQ(found, Dec(22));
    // An unknown code sets the rate to 0 and doesn't leave the 22 found before.
    PercIva("10", found);
    EXPECT_EQ(found, Dec());
    std::string terms;
    EXPECT_EQ(SetCondPag("C00001", terms), 0);
    EXPECT_EQ(terms, "3060");
    EXPECT_LT(SetCondPag("C00002", terms), 0);
    EXPECT_LT(SetCondPag("C0000", terms), 0) << "the beginning of another's code";
}

TEST_F(TableValues, a_partner_has_the_prices_of_his_class_or_group)
{
    add(id("DBMG"), Record<DBMG::Stored::length>({{DBMG::MGCD, "VITE"}, {DBMG::MGCT, "01AB"}}));
    add(id("DBMG"), Record<DBMG::Stored::length>({{DBMG::MGCD, "DADO"}, {DBMG::MGCT, "02"}}));
    add(id("DBCF"), Record<2176>({{DBCF::CFCD, "C00001"}, {DBCF::CFgr, "RIV"}}));
    // A class belongs either to a partner or to a group, and the other field is stored empty. The
    // record numbers are kept because the rows name their class by them.
    const std::int32_t own = add(id("DBCS"), Record<38>({{DBCS::CScf, "C00001"}, {DBCS::CSgr, ""}}));
    const std::int32_t of_group = add(id("DBCS"), Record<38>({{DBCS::CScf, ""}, {DBCS::CSgr, "RIV"}}));
    // The row is passed by value, so the class and the fixed number can be filled in before it is
    // stored.
    const auto add_row = [](std::int32_t in_class, Record<62> row) {
        store_little<std::int32_t>(row.at(DBRL::RLcl).data(), in_class);
        row.set(DBRL::RLri, 1);
        add(id("DBRL"), row);
    };
    add_row(own, {{DBRL::RLct, ""}, {DBRL::RLar, "VITE"}, {DBRL::RLsc, ""}, {DBRL::RLpr, ""}});
    add_row(of_group, {{DBRL::RLct, "02"}, {DBRL::RLar, ""}, {DBRL::RLsc, "10+5"}, {DBRL::RLpr, ""}});

    std::string expression;
    rules::LireEuro price;
    // The partner's own class has a row for VITE, which can take the price; getclasco then answers
    // 2 and gives that price.
    EXPECT_GE(update_clasco("VITE", {0, 3}, "C00001"), 0);
    EXPECT_EQ(getclasco("VITE", expression, price, "C00001"), 2);
    EXPECT_EQ(price.euro, Dec(3));
    // DADO has no row of its own. The partner's group RIV leads to the group's class, where the
    // row for category 02 matches, and the answer 1 comes with a discount expression.
    EXPECT_EQ(getclasco("DADO", expression, price, "C00001"), 1);
    EXPECT_EQ(expression, "10+5");
    EXPECT_EQ(getclasco("DADO", expression, price, "C00002"), 0);
    // The group's class is stored with an empty partner, so a plain comparison with "" would find
    // it.
    EXPECT_EQ(getclasco("DADO", expression, price, ""), 0) << "the class of a group names no partner";
    // The price can't be set, as the partner's own class has no row for DADO.
    EXPECT_EQ(update_clasco("DADO", {0, 3}, "C00001"), -1);
}

TEST_F(TableValues, an_agreement_binds_its_partner_in_its_time)
{
    Record<136> agreement({{DBAC::ACCD, "Q1"}, {DBAC::ACcl, "C00001"}, {DBAC::ACfo, ""}, {DBAC::ACgr, "G"}});
    const auto day = [](int month, int day) { return static_cast<DayNumber>(day_number(2026, month, day)); };
    agreement.set(DBAC::ACda, static_cast<std::int16_t>(day(3, 1)));
    agreement.set(DBAC::ACal, static_cast<std::int16_t>(day(3, 31)));
    add(id("DBAC"), agreement);
    std::string group;
    // The last day still belongs to the agreement; the day after it is refused.
    EXPECT_EQ(xx_check_xxgs("Q1", day(3, 31), "C00001", AgreementSide::sale, &group), 0);
    EXPECT_EQ(group, "G");
    EXPECT_EQ(xx_check_xxgs("Q1", day(4, 1), "C00001", AgreementSide::sale, &group), -2289);
    // A refusal also empties the group, so the G from the call before can't be taken for an
    // answer.
    EXPECT_EQ(group, "");
    EXPECT_EQ(xx_check_xxgs("Q1", day(3, 31), "C00002", AgreementSide::sale), -4028);
    // The agreement names no supplier, so it binds none on the purchase side. Q2 doesn't exist and
    // refuses nobody.
    EXPECT_EQ(xx_check_xxgs("Q1", day(3, 31), "F00002", AgreementSide::purchase), 0);
    EXPECT_EQ(xx_check_xxgs("Q2", day(4, 1), "C00001", AgreementSide::sale), 0);
}

TEST_F(TableValues, an_article_is_found_by_any_of_its_codes)
{
    add(id("DBMG"),
        Record<DBMG::Stored::length>(
            {{DBMG::MGCD, "VITE"}, {DBMG::alternative_code, "0000000001236"}, {DBMG::MGBC, "V-1"}}));
    constexpr int first_alternative_as_ean13 = 8;
    store_little<std::int16_t>(
        SYST::barcodes.in(std::span<std::byte>(zrt_udp.status)).data(), first_alternative_as_ean13);
    // 123 is filled up to 000000000123 and gets its check digit: 3 * 1 + 2 + 3 * 3 = 14, and 6 are
    // missing to 20, which gives the stored code. 124 comes to 17 and ends in 3, which no article
    // has.
    const struct {
        const char* typed;
        int answer;
        const char* code;
    } cases[] = {
        {"VITE", -1, "VITE"},
        {"V-1", -1, "VITE"},
        {"0000000001236", -1, "VITE"},
        {"123", -1, "VITE"},
        {"124", 0, "124"},
        {"", 0, ""},
    };
    for (const auto& c : cases) {
        std::array<char, 16> code;
        std::array<std::byte, DBMG::Stored::length> article;
        CToString(code.data(), c.typed, code.size());
        // The code is replaced in place by the article's own when one is found, and otherwise
        // stays as typed.
        EXPECT_EQ(is_code_af(code, article), c.answer) << c.typed;
        EXPECT_EQ(trim_end({code.data(), code.size()}), c.code) << c.typed;
    }
}

TEST_F(TableValues, settings_stand_where_their_archive_belongs)
{
    zrt_udp.status_table = {{id("DBCF"), 0, 0, true}, {id("DBMG"), 0, 0, false}};
    EXPECT_EQ(set_current_hULFO(37), 37);
    EXPECT_EQ(set_current_hULMG(70'000), 70'000);
    // Clearing the status tells the two places apart: the number for DBCF survives elsewhere, the
    // one for DBMG was in the status and is lost. 70'000 also shows that more than 16 bits are
    // kept.
    zrt_udp.status.fill(std::byte {});
    EXPECT_EQ(get_current_hULFO(), 37);
    EXPECT_EQ(get_current_hULMG(), 0);
}

}
