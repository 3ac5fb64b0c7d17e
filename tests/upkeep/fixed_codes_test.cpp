/*
 * Tries codes in the fields of the company's fixed codes and in two fields of another card, and
 * compares the answers. A code goes into a form page as text, then the check runs for that field
 * alone; 0 means accepted and other values say why it was refused. One test takes accounts,
 * parties and reasons that the seed already has. The other first stores stock reasons that differ
 * in type and in where the goods come from.
 */
#include "norvo/upkeep/fixed_codes.h"

#include "common/bills.h"
#include "common/lists.h"
#include "database/records.h"
#include "records/TBCM.h"
#include "records/TBMF.h"
#include "records/TBXF.h"
#include "tests/norvo/card_fixture.h"

namespace norvo {

// All pages at once: the record has the fields of each.
class FixedCodes : public Cards {
protected:
    FixedCodes()
        : Cards("preset")
    {
        page.values = LockCard(archive(TBXF::code), record);
    }

    std::int32_t type(const Field& field, std::string_view code)
    {
        page.set_text(field, code);
        return check_fixed_code(page, field.id);
    }

    // Declared before the page, whose values are made from it, so that it is destroyed after the
    // page.
    Record<TBXF::Stored> record;
    FormValues page;
};

TEST_F(FixedCodes, each_field_takes_its_own_kind_of_code)
{
    using namespace TBXF;
    // The same code can fit one field and not another: 12.01.001 is taken by FXC1 and refused by
    // FXF3. An empty FXDO passes, and so does ZZZZ in FXCA.
    const struct {
        Field field;
        const char* code;
        std::int32_t answer;
    } cases[] = {
        {FXC1, "12.01.001", 0},
        {FXF3, "12.01.001", -2254},
        {FXIV, "12.01.001", 0},
        {FXIV, "12.01", -2183},
        {COM[4], "12", -2183},
        {FXFC, "F00001", -2182},
        {FXDO, "C00001", -2181},
        {FXDO, "", 0},
        {FXCE, "FV", -2180},
        {FXGC, "FV", -2179},
        {FXGC, "GIRE", 0},
        {COCA, "GIRE", -2195},
        {SECC, "FV", -2217},
        {FXPA, "INC", 0},
        {FXPA, "INSO", refusal::collection_reason_needed},
        {FXCA, "ZZZZ", 0},
    };
    for (const auto& c : cases)
        EXPECT_EQ(type(c.field, c.code), c.answer) << code_text(c.field.id) << ' ' << c.code;
}

TEST_F(FixedCodes, a_stock_reason_must_move_the_right_way)
{
    using namespace TBXF;
    const auto reason = [](std::string_view code, int type, int goods, std::string_view from) {
        Record<TBCM::Stored> made;
        made.set(TBCM::CMCD, code)
            .set(TBCM::CMTP, type)
            .set(TBCM::CMme, goods)
            .set(TBCM::CMmu, from)
            .set(TBCM::CMdu, "01");
        EXPECT_TRUE(store_record(made, 0).ok());
    };
    reason("T1", lcmt::opening, lcmm::own, "");
    reason("T2", lcmt::sale, lcmm::own, "");
    reason("T3", lcmt::sale, lcmm::own, "01");
    reason("T4", lcmt::customer_return, lcmm::own, "");
    EXPECT_EQ(type(FXZP, "T1"), 0);
    EXPECT_EQ(type(FXZT, "T1"), -2190);
    EXPECT_EQ(type(FXVE, "T1"), -2191);
    // T2 has the right type but names no place the goods leave from. T3 differs from it in that
    // alone and passes.
    EXPECT_EQ(type(FXVE, "T2"), -2310);
    EXPECT_EQ(type(FXVE, "T3"), 0);
    EXPECT_EQ(type(FXRE, "T3"), -2192);
    EXPECT_EQ(type(FXRE, "T4"), -2313);
    Sheet till(archive(TBMF::code));
    till.card.start_new();
    EXPECT_EQ(till.type(TBMF::MFcv, "T4"), -2191);
    EXPECT_EQ(till.type(TBMF::MFcv, "T3"), 0);
    EXPECT_EQ(till.type(TBMF::MFcr, "T3"), -2192);
}

}
