/*
 * Gives articles new codes, and then puts these in place of the old ones where other records name
 * an article. The order matters: the first function moves the old code into the alternative code,
 * and the second builds its table from old to new out of that field. A second run of the first
 * before the exchange would overwrite the codes that the records still hold. Each works in one
 * transaction and collects its messages in memory, which go to a log file also after a failure.
 */
#include "norvo/upkeep/article_recoding.h"

#include "common/errors-warehouse.h"
#include "database/archive.h"
#include "database/records.h"
#include "database/transaction.h"
#include "kt4/base/format.h"
#include "norvo/exchange/out_file.h"
#include "norvo/prints/job.h"
#include "norvo/session/paths.h"
#include "norvo/session/records.h"
#include "records/DBCF.h"
#include "records/DBMG.h"
#include "records/DBMI.h"
#include "records/DBRS.h"
#include "records/DBRY.h"
#include "records/LGAT.h"
#include "rules/evasion.h"

#include <map>
#include <optional>

namespace norvo {

// Holds for each CodePlace: a place keeps just its offset, so a field listed there must be as wide
// as the article's own code.
static constexpr std::size_t code_width = DBMG::MGCD.length;

// What was written in memory reaches the disk whatever became of the work: it says why.
static Result end_with_log(const std::string& name, const std::string& log, Result result)
{
    OutFile file(program_folder() + '/' + name);
    file.write(log);
    const Result written = file.commit();
    // A failure of the work goes before one of the log. A positive code from the commit becomes 0,
    // while -5 stays -5.
    return result.ok() ? Result(std::min(written.code, 0)) : result;
}

// ---- New codes

static std::string prefix_of(const std::string& producer)
{
    // A reference "AB" is filled up to "AB ", so that the number begins at the fourth character.
    // Without a card or a reference the prefix is "000".
    constexpr std::size_t letters = 3;
    const auto card = find_record(DBCF::by_code(producer));
    std::string prefix = card[DBCF::CFRI].substr(0, letters);
    if (!card || prefix.empty())
        return std::string(letters, '0');
    prefix.resize(letters, ' ');
    return prefix;
}

// The largest number that fits the seven digits of "%07d"; one more would make the code longer.
static constexpr std::int32_t most = 9'999'999;

// Passes over what an article has already; the number it took is the last one in use.
static std::string next_code(const std::string& producer, std::int32_t& number)
{
    // Producers share the counter: after 41 the prefix "ABC" gives "ABC0000042", and the next
    // article gets at least 43 whatever its prefix. An empty code says that the numbers are used
    // up, and it also ends the loop.
    const std::string prefix = prefix_of(producer);
    std::string code;
    do
        code = ++number > most ? "" : prefix + formatted("%07d", number);
    while (!code.empty() && has_record(DBMG::by_code(code)));
    return code;
}

static Result give_new_codes(std::string& log)
{
    constexpr int of_articles = -1;
    PleaseWait wait("Generazione Codici...", get_num_in_file(DBMG::code));
    Transaction transaction;
    const Result last = ZRTUpdateULXX(0, of_articles);
    if (!last.ok())
        return last;
    // There must be a number left for each article: with 500 articles the counter may stand at
    // 9,999,499 at most. Above that the count begins again from 0, and next_code passes over codes
    // in use.
    const bool has_room = last <= most - get_num_in_file(DBMG::code);
    std::int32_t number = has_room ? last.code : 0;  // a counter that was typed too high
    // Walks by description and not by the codes being changed, so the numbers follow the
    // descriptions.
    auto articles = scan(DBMG::by_description());
    for (const auto& article : articles) {
        wait.step();
        const std::string old = article[DBMG::MGCD];
        const std::string code = next_code(article[DBMG::producer], number);
        const Result written = code.empty() ? Result(refusal::codes_used_up)
                                            : change_card<DBMG::Stored>(article.id, [&](auto& card) {
                                                  card.set(DBMG::alternative_code, old).set(DBMG::MGCD, code);
                                                  return 0;
                                              });
        if (!written.ok()) {
            log += formatted("ZRTPutArchFromRecID codice = %.16s - err = %d\r", old, written.code);
            return written;
        }
    }
    if (!articles.result().ok())
        return articles.result();
    // The counter is stored in the same transaction as the cards, so a failure here takes the new
    // codes back too.
    const Result counted = ZRTUpdateULXX(number, of_articles);
    return counted.ok() ? transaction.commit() : counted;
}

// ---- The same articles elsewhere

namespace {

struct CodePlace {
    Code archive;
    std::uint16_t offset;
};

// Where rows may also name what isn't on file, the archive's description doesn't call it an article's code.
std::vector<CodePlace> places_of_codes()
{
    // No place may be listed twice: a second pass could take a new code for another article's old
    // one and exchange it again. Archives whose description refers to DBMG are found by the loop
    // below and need no entry here.
    std::vector<CodePlace> places {{DBMI::code, DBMI::MGCD.offset}, {DBRS::code, DBRS::article.offset},
        {DBRY::code, DBRY::article.offset}, {LGAT::code, LGAT::article.offset}};
    for (const database::Archive& archive : database::archives())
        for (const database::Reference& reference : archive.references)
            if (reference.archive == DBMG::code)
                places.push_back({archive.code, reference.offset});
    return places;
}

class CodeExchange {
public:
    Result run()
    {
        Transaction transaction;
        // Articles without an alternative code are left out. Where two share one, the first in the
        // scan keeps it, as try_emplace doesn't replace an entry.
        auto articles = scan(DBMG::by_alternative_code());
        for (const auto& article : articles)
            if (!article.blank(DBMG::alternative_code))
                now.try_emplace(article[DBMG::alternative_code], article[DBMG::MGCD]);
        // After a failed scan no archive is touched, because the table may lack codes that
        // articles did have.
        Result result = articles.result();
        for (const CodePlace& place : places_of_codes())
            if (result.ok())
                result = exchange_in(place);
        return result.ok() ? transaction.commit() : result;
    }

    std::string log;

private:
    Result exchange_in(const CodePlace& place)
    {
        const std::string name = code_text(place.archive);
        PleaseWait wait(name + "...", get_num_in_file(place.archive));
        constexpr int by_number = 0;
        std::vector<std::byte> record(database::find_archive(place.archive)->length);
        database::Walk records(place.archive, by_number);
        while (const std::int32_t id = records.next(record)) {
            wait.step();
            // A window onto the record, not a copy: put_text changes the buffer itself, which is
            // then written back whole.
            const auto code = std::span(record).subspan(place.offset, code_width);
            const std::string old = stored::text(code);
            // A row that names no article is passed over without a message.
            if (!rules::names_article(old))
                continue;
            const auto article = now.find(old);
            if (article == now.end()) {
                log += formatted("ZRTGetRecordFromKey %s/DBMG codice = %.16s - err = %d\r", name, old,
                    static_cast<int>(database::code::key_not_found));
                // An unknown code stays as it is and doesn't stop the work; a failed write does.
                continue;
            }
            stored::put_text(code, article->second);
            if (const Result written = ZRTPutRecordFromRecID(place.archive, id, record); !written.ok()) {
                log += formatted("ZRTPutRecordFromRecID %s/DBMG - err = %d\r", name, written.code);
                return written;
            }
        }
        // An id of 0 ends the walk, at the last record or at an error; the result tells which.
        return records.result();
    }

    std::map<std::string, std::string> now;  // by the code that each article had
};

}

}

Result generazione_nuovi_codici_mg()
{
    std::string log;
    const Result given = norvo::give_new_codes(log);
    return norvo::end_with_log("gen_cod_msg.txt", log, given);
}

Result scambia_i_codici_di_magazzino()
{
    // Outlives its run because the log is needed whether or not the exchange was committed.
    norvo::CodeExchange exchange;
    const Result exchanged = exchange.run();
    return norvo::end_with_log("scambia_cod_msg.txt", exchange.log, exchanged);
}
