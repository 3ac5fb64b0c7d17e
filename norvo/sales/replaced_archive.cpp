/*
 * Reads issued documents straight from archive files on disk. Both functions go through
 * each_issued, which passes on confirmed documents alone: issued_since_copy lists what one archive
 * has beyond another, and issued_in_replaced collects the documents with a given number from the
 * replaced archives beside the open one.
 */
#include "norvo/sales/replaced_archive.h"

#include "database/damaged_copy.h"
#include "kt4/files/path.h"
#include "norvo/prints/selection.h"
#include "norvo/session/session.h"

#include <filesystem>
#include <set>

namespace norvo {

static Result each_issued(const std::string& archive, const KeyValue<DBDF::Stored>& key,
    const std::function<void(std::int32_t company, DocumentHead document)>& visit)
{
    return database::each_record_of(archive, DBDF::code, key.number, key.bytes(),
        [&](std::int32_t company, std::span<const std::byte> record) {
            if (const DocumentHead document(record); document[DBDF::confirmed])
                visit(company, document);
        });
}

std::vector<std::string> issued_since_copy(const std::string& copy, const std::string& replaced)
{
    // An archive holds several companies, so the internal number identifies a document only
    // together with its company.
    std::set<std::pair<std::int32_t, std::int32_t>> known;
    std::vector<std::string> issued;
    const Result read
        = each_issued(copy, DBDF::by_internal_number(), [&](std::int32_t company, DocumentHead document) {
              known.emplace(company, document[DBDF::internal_number]);
          });
    // If reading the copy fails, known has gaps, and documents that the copy does hold would be
    // listed as missing from it. The list stays empty instead.
    if (read.ok())
        ignore(each_issued(replaced, DBDF::by_internal_number(),
                   [&](std::int32_t company, DocumentHead document) {
                       if (!known.contains({company, document[DBDF::internal_number]}))
                           issued.push_back(document[DBDF::type] + ' ' + reference_of(document) + " del "
                               + day_in_words(document[DBDF::date]) + ", " + document[DBDF::name]);
                   }),
            "it is damaged, and tells what it can");
    return issued;
}

std::vector<Record<DBDF::Stored>> issued_in_replaced(std::int32_t number)
{
    const std::filesystem::path open = zrt_udp.company_file;
    // For ditta.dat this finds ditta-sostituito.dat as well as ditta-sostituito2.dat; the check of
    // the origin then leaves out archives that merely have such a name.
    const std::string beginning = open.stem().string() + replaced_mark, ending = open.extension();
    std::vector<Record<DBDF::Stored>> issued;
    for (const std::string& name : names_in_folder(open.parent_path()))
        if (const FileSpec beside = open.parent_path() / name; name.starts_with(beginning)
            && name.ends_with(ending) && database::has_origin_of_open_archive(beside))
            ignore(each_issued(beside, DBDF::by_number(number),
                       [&](std::int32_t company, DocumentHead document) {
                           // The archive's company numbers are one above the session's: 0 there is
                           // 1 here.
                           if (company == zrt_udp.company + 1)
                               issued.emplace_back(document.bytes());
                       }),
                "it is damaged, or open elsewhere");
    return issued;
}

}
