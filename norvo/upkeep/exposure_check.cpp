/*
 * Adds up again what each customer and supplier has open and corrects the cards that say
 * otherwise. check_exposures() goes through the parties and gives each to check_party(), which
 * locks the card, sums three archives by way of the table `exposures`, and commits one transaction
 * for each corrected card. ExposureCheck collects counts and log lines on the way.
 * verifica_esposizione_CF() wraps this in a job and writes the log to a file.
 */
#include "norvo/upkeep/exposure_check.h"

#include "common/exposure.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/files/file.h"
#include "norvo/cards/held_card.h"
#include "norvo/exchange/out_file.h"
#include "norvo/prints/job.h"
#include "norvo/sales/document.h"
#include "norvo/session/alerts.h"
#include "norvo/session/connection.h"
#include "norvo/session/paths.h"
#include "norvo/session/records.h"
#include "records/DBCF.h"
#include "records/DBDF.h"
#include "records/DBEF.h"
#include "records/DBPA.h"
#include "rules/exposure.h"

namespace norvo {

using rules::LireEuro;

namespace {

struct Exposure {
    TypedField<DBCF::Stored, LireEuro> field;
    std::string_view archive;  // as the log names it
    // Sets `read` only on failure, so that one variable can serve several sums.
    LireEuro (*add_up)(const std::string& party, Result& read);
};

// Adds lire and euro each on its own, without converting one into the other. No records give zero.
template <class Of, class Amount>
LireEuro sum_of(const KeyValue<Of>& of_party, Result& read, const Amount& amount)
{
    LireEuro sum;
    auto records = scan(of_party);
    for (const auto& record : records) {
        const LireEuro more = amount(record);
        sum = {sum.lire + more.lire, sum.euro + more.euro};
    }
    // An ok result is not passed on: it would wipe out the failure of an earlier sum.
    if (!records.result().ok())
        read = records.result();
    return sum;
}

// In the log's order.
constexpr Exposure exposures[] = {
    {DBCF::CFf2, "EF",
        [](const std::string& party, Result& read) {
            return sum_of(DBEF::by_party(party), read, rules::still_to_pay);
        }},
    {DBCF::open_items, "PA",
        [](const std::string& party, Result& read) {
            return sum_of(DBPA::by_document(party), read,
                [](const auto& item) { return LireEuro(item[DBPA::balance]); });
        }},
    {DBCF::CFf3, "DF",
        [](const std::string& party, Result& read) {
            return sum_of(DBDF::by_party(party), read, norvo::still_to_invoice);
        }},
};

// Nobody posts between the sum and the card's new amounts.
Result check_party(std::int32_t number, ExposureCheck& check)
{
    RecordLock lock;
    // A card held elsewhere is counted and left alone. It answers 0, since this is no failure of
    // the check.
    if (const Result held = hold_card(DBCF::code, number, lock); !held.ok())
        return ++check.passed_over, 0;
    Transaction transaction;
    auto party = record_by_id<DBCF::Stored>(number);
    // Starts with the card's own result, so that a card that couldn't be read is never stored.
    Result read = party.result;
    std::string log;
    for (const Exposure& exposure : exposures) {
        const std::string code = party[DBCF::CFCD];
        const LireEuro kept = party[exposure.field];
        const LireEuro found = exposure.add_up(code, read);
        if (kept == found)
            continue;
        log += std::string(exposure.archive) + ": " + code + " - " + kept.lire.text()
            + " - ok: " + found.lire.text() + '\n';
        party.set(exposure.field, found);
    }
    // After a failed read a sum may be too small, so nothing is written even if differences were
    // found. An empty log means that all three amounts agreed.
    if (!read.ok() || log.empty())
        return read;
    if (const Result written = store_record(static_cast<const Filed<DBCF::Stored>&>(party)); !written.ok())
        return written;
    const Result done = transaction.commit();
    // Counted and logged only after the commit, so that the file lists no correction that didn't
    // last.
    if (done.ok()) {
        ++check.corrected;
        check.log += log;
    }
    return done;
}

}

Result check_exposures(ExposureCheck& check, const std::function<bool(std::string_view party)>& step)
{
    Result failure;
    auto parties = scan(DBCF::by_code());
    for (const auto& party : parties) {
        const Result checked = check_party(party.id, check);
        // Later failures don't replace the first.
        if (failure.ok())
            failure = checked;
        // Without a connection the remaining cards would all fail as well.
        if (is_loss_of_connection(checked))
            break;
        // Asked after the card was checked, so a stop leaves no card half done. An earlier failure
        // counts for more than the stop.
        if (!step(party[DBCF::CFCD]))
            return failure.ok() ? Result(stopped_by_caller) : failure;
    }
    return failure.ok() ? parties.result() : failure;
}

static std::string outcome_in_words(const ExposureCheck& check, const std::string& file)
{
    std::string outcome = check.corrected == 0
        ? MGetString(text_id::ESOK)
        : MGetString(text_id::ESCO, {std::to_string(check.corrected), file});
    if (check.passed_over > 0)
        outcome += ' ' + MGetString(text_id::ESIN, {std::to_string(check.passed_over)});
    return outcome;
}

}

void verifica_esposizione_CF()
{
    using namespace norvo;
    OutFile file(program_folder() + "/_ver_espCF");
    // The place for the file is tried before the long work begins, not after it.
    if (!tell_failure(file.check_place(), MGetString(text_id::ESNO)).ok())
        return;
    Job job(id("VREC"), MGetString(text_id::ESDO), get_num_in_file(DBCF::code));
    if (!job)
        return;
    ExposureCheck check;
    const Result checked = check_exposures(check, [&](std::string_view party) { return job.step(party); });
    // Written whatever the outcome: corrections made before a stop or failure are already
    // committed and need their record.
    file.write(check.log);
    const Result written = file.commit();
    // Only negative codes reach the job as failures; a positive one becomes 0.
    job.note_failure(std::min(checked.code, 0));
    if (checked.ok() || checked == stopped_by_caller)
        job.finish(outcome_in_words(check, file.path()));
    else
        ignore(tell_failure(checked, MGetString(text_id::ESNO)), "it has been told");
    ignore(tell_failure(written, MGetString(text_id::ESLO)), "it has been told");
}
