/*
 * Walks groups of cost centres, whose rows take either a centre or another group, and supplies the
 * card on which they are kept. The recursive each_row_within hands stored rows to a visitor: one
 * visitor collects the centres, another looks for a group inside itself. The card uses the second
 * while rows are typed and again on saving. Rows name inner groups by code but belong to their own
 * group by number, so the code has to stay findable.
 */
#include "norvo/accounting/centres/aggregations.h"

#include "common/centres.h"
#include "common/errors-accounting.h"
#include "common/errors.h"
#include "database/records.h"
#include "norvo/cards/card.h"
#include "norvo/cards/card_numbers.h"
#include "norvo/cards/list_logic.h"
#include "norvo/cards/rows.h"
#include "records/DBCA.h"
#include "records/DBRF.h"
#include "records/TBCR.h"

#include <functional>

namespace norvo {

using DBCA::CZCD;
using DBCA::FM02::RFDE;
using DBRF::RFCA, DBRF::RFCC, DBRF::RFPC, DBRF::RFTI;

using RowVisit = std::function<void(RecordView<DBRF::Stored>)>;

// `above` are those that are being walked: data that never passed through the card may contain themselves.
static Result each_row_within(
    std::string_view code, const RowVisit& visit, std::vector<std::string> above = {})
{
    const auto aggregation = find_record(DBCA::by_code(code));
    // An unknown code, or a group met again on its own path, ends this branch without an error; a
    // failed read is passed on.
    if (!aggregation || std::ranges::count(above, code) > 0)
        return aggregation.failed() ? aggregation.result : Result();
    // `above` is a copy for each call, so it holds the path and not all that was seen: a group
    // that stands in two branches is walked in both.
    above.emplace_back(code);
    auto rows = scan(DBRF::by_aggregation(aggregation[DBCA::number]));
    for (const auto& row : rows) {
        // Rows that name a group are visited too, before their contents, so a visitor has to test
        // RFTI itself.
        visit(row);
        if (row[RFTI] != DBRF::of_aggregation)
            continue;
        if (const Result within = each_row_within(row[RFCA], visit, above); !within.ok())
            return within;
    }
    return rows.result();
}

Result get_centri_di_costo_from_aggregazione(std::string_view code, std::vector<AggregatedCentre>& centres)
{
    // The caller's vector may already hold centres, and the answer counts the added ones: from 2
    // to 5 gives 3. After a failure, those added so far stay in it.
    const auto before = std::ssize(centres);
    const Result walked = each_row_within(code, [&](RecordView<DBRF::Stored> row) {
        if (row[RFTI] != DBRF::of_aggregation)
            centres.push_back({row[RFCC], row[RFPC]});
    });
    return walked.ok() ? Result(static_cast<std::int32_t>(std::ssize(centres) - before)) : walked;
}

bool same_aggregazione_exists(std::string_view current, std::string_view code)
{
    bool found = code == current;
    const RowVisit look = [&](RecordView<DBRF::Stored> row) {
        // With A as `current` and B as `code`, a row of B or of a group within B that names A sets
        // the flag, and later rows cannot clear it.
        found |= row[RFTI] == DBRF::of_aggregation && row[RFCA] == current;
    };
    ignore(each_row_within(code, look), "the prints guard themselves too");
    return found;
}

std::int32_t NextCARegNum()
{
    return next_card_number(SYST::last_aggregation);
}

void aggregations_list(ListLogic& list)
{
    list.first_key = [] { return DBCA::by_code.number; };
    list.value = [](ConstBytes aggregation) { return RecordView<DBCA::Stored>(aggregation)[CZCD]; };
}

static void describe(Row& row)
{
    row.set(RFDE,
        row.blank(RFCA) ? find_record(TBCR::by_code(row[RFCC]))[TBCR::CRDE]
                        : find_record(DBCA::by_code(row[RFCA]))[DBCA::description]);
}

static std::int32_t take_member(Row& row)
{
    if (!row.filled()) {
        row.empty();
        return 0;
    }
    // The type follows from the field that is filled; the walk and may_delete go by it, not by the
    // blank field.
    row.set(RFTI, row.blank(RFCA) ? DBRF::of_centre : DBRF::of_aggregation);
    if (row.blank(RFPC))
        row.set(RFPC, 100);
    return 0;
}

static bool has_one_member(Row& row)
{
    // Two blank fields pass as well; only both filled are refused.
    return row.blank(RFCC) || row.blank(RFCA);
}

namespace {

class Aggregation final : public CardLogic {
    void rules(Rules& r) override
    {
        r.required(CZCD, refusal::code_missing).unique(CZCD, refusal::code_taken, DBCA::by_code.number);
    }

    // The code may be typed after the rows, so the save looks again.
    void row_rules(RowRules& r) override
    {
        const auto check_circle = [this](Row& row) {
            return !row.blank(RFCA) && same_aggregazione_exists(text(CZCD), row[RFCA])
                ? refusal::aggregation_in_itself
                : 0;
        };
        r.test(RFCC, has_one_member, refusal::row_has_aggregation).changed(RFCC, take_member);
        r.changed(RFCA, check_circle)
            .test(RFCA, has_one_member, refusal::row_has_centre)
            .changed(RFCA, take_member);
        r.on({RFCC, RFCA}, describe).saving(RFCA, check_circle);
    }

    void new_card(bool) override
    {
        set(DBCA::number, NextCARegNum());
        allow({CZCD}, true);
    }

    // An existing group keeps its code, since rows of other groups refer to it by that code; a
    // copy needs its own.
    void to_form(bool copy) override { allow({CZCD}, copy); }

    // The others would silently print less.
    std::int32_t may_delete(std::int32_t number) override
    {
        // The number is turned into the code because that is what the rows of other groups hold.
        // The group's own rows do not count against it.
        const std::string code = record_by_id<DBCA::Stored>(number)[CZCD];
        for (const auto& row : scan(DBRF::by_aggregation()))
            if (row[DBRF::aggregation] != number && row[RFTI] == DBRF::of_aggregation && row[RFCA] == code)
                return refusal::in_other_aggregation;
        return 0;
    }

    Heading heading() override
    {
        return blank(DBCA::description) ? Heading {text(CZCD)}
                                        : Heading {text(DBCA::description), text(CZCD)};
    }
};

}

std::unique_ptr<CardLogic> new_aggregation()
{
    return std::make_unique<Aggregation>();
}

}
