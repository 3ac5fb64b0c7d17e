/*
 * Finds the record of a causal or of a rate and passes the percentages in it to the arithmetic of
 * the rules. Nothing is kept between calls.
 */
#include "norvo/accounting/fees/withholding.h"

#include "database/records.h"
#include "records/TBQA.h"
#include "records/TBQC.h"

using rules::Dec;
using rules::LireEuro;

norvo::FeeParts calc_genpm_non_impo(std::string_view causal, const LireEuro& gross)
{
    const auto found = find_record(TBQC::by_code(causal));
    // Without the causal's record the whole gross goes into the first part and the second stays
    // empty.
    return found ? rules::parts_of_fee(gross, found[TBQC::QCim]) : norvo::FeeParts {gross, {}};
}

LireEuro calc_pm_ritenuta(std::string_view rate, const LireEuro& taxable)
{
    return rules::percent(find_record(TBQA::by_code(rate))[TBQA::QAal], taxable);
}

norvo::Contribution split_contrINAIL(const Dec& rate, const Dec& share, const LireEuro& base)
{
    return rules::contribution_on(base, rate, share);
}

norvo::Contribution split_contrINPS(std::string_view causal, const Dec& rate, const LireEuro& base)
{
    const auto found = find_record(TBQC::by_code(causal));
    // Only the source of the share differs from the other contribution: here it is read from the
    // causal's record, and the same split is used.
    return found ? split_contrINAIL(rate, found[TBQC::QCPP], base) : norvo::Contribution();
}
