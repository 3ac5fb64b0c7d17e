/*
 * Builds an archive file anew from seed entries: creates and loads it, logs in, and stores the
 * entries in one transaction. A checked step that fails throws, which skips the steps after it.
 */
#include "database/engine.h"
#include "database/records.h"
#include "database/transaction.h"
#include "tools/compiler/source.h"
#include "tools/templates/seed.h"

#include <filesystem>

namespace seeds {

static void check(Result result, const std::string& what)
{
    if (!result.ok())
        throw compiler::Refusal {what + " failed with " + std::to_string(result.code)};
}

static Result write(const Entry& entry)
{
    // Only a card takes its rows along; another record is stored from its bytes alone.
    if (!entry.is_card)
        return ZRTPutRecordFromRecID(entry.archive, 0, entry.bytes);
    database::CardImage card {entry.bytes, entry.rows};
    return database::add_card_image(entry.archive, card);
}

static void fill(const std::vector<Entry>& entries)
{
    check(ZRTInternalLogin(0), "the log-in");
    check(ZRTClientSetCurrentAzienda(1), "the first company");
    check(ZRTSetJournalMode(0), "the journal");  // a new company's begins with its own first day
    // The commit is reached only after every write succeeded, so one refused entry leaves the
    // whole set uncommitted.
    Transaction all;
    for (const Entry& entry : entries)
        check(write(entry), entry.place + ": writing this record of " + code_text(entry.archive));
    check(all.commit(), "storing the records");
}

void make_archive(const std::vector<Entry>& entries, const std::string& path)
{
    std::filesystem::create_directories(std::filesystem::path(path).parent_path());
    // A path with no file is no error here.
    std::filesystem::remove(path);
    check(database::create_archive(path), path);
    check(ZRTServerLoadCompanyEx(path, 0, 0, 0), path);
    fill(entries);
    check(ZRTLogout(), "the log-out");
    ZRTServerUnloadCompany(0, 0);
}

}
