/*
 * Sends our quantities on hand to the exchange server and takes the partner's from it into our
 * articles. Export scans the articles into a text file, uploads it and puts it away once it is
 * sent; import fetches his file, deletes it on the server, reads it whole and stores it in
 * batches. Both go through transfer, which sets the journal's marks around the work. The two
 * directions share one file name, so the import compares what it finds in a shared folder with the
 * last file of ours before it takes it for his.
 */
#include "norvo/exchange/partner_stock.h"

#include "common/errors.h"
#include "common/transfers.h"
#include "database/records.h"
#include "database/shared_keys.h"
#include "database/transaction.h"
#include "kt4/base/text.h"
#include "norvo/exchange/out_file.h"
#include "norvo/exchange/schedule.h"
#include "norvo/exchange/side_work.h"
#include "norvo/exchange/transfer_journal.h"
#include "norvo/prints/job.h"
#include "norvo/session/alerts.h"
#include "norvo/session/paths.h"
#include "norvo/session/records.h"
#include "norvo/session/session.h"
#include "norvo/session/text_lines.h"
#include "records/DBMG.h"
#include "rules/settings.h"
#include "rules/stock.h"

#include <optional>

namespace norvo {

static constexpr const char* file_name = "GiacenzeGlim.txt";
static constexpr Code journal_code = id("GLIM");

// With its marks in the journal. `base` stands before the paths on the server. What the work needs it keeps
// itself.
static Result transfer(Code way, std::function<Result(const Kt2InetSession&, const std::string& base)> work)
{
    const LinkSettings& settings = dati_conf_qvlk();
    const std::string base = settings.text(LinkSettings::exchange_folder);
    note_transfer(journal_code, way, way == id("DWNL") ? 1 : 0, 0, "start");
    const Result result = transfer_while_waiting(
        [work = std::move(work), base, server = exchange_server(settings)](const CopyProgress& progress) {
            Kt2InetSession told = server;
            told.progress = progress;
            return work(told, base);
        });
    note_transfer(journal_code, way, 1000, result, "end");
    return result;
}

// ---- Ours

static Result write_stock(OutFile& file)
{
    PleaseWait wait(MGetString(text_id::XQDO), get_num_in_file(DBMG::code), Waits::can_be_stopped);
    auto articles = scan(DBMG::by_code(), zrt_udp.warehouse);
    for (const auto& article : articles) {
        wait.step();
        // A stop comes back as a failure, so the caller doesn't commit half a list.
        if (wait.stopped())
            return database::code::cancelled;
        if (!rules::is_normal_article(article))
            continue;
        // Turned into the program's characters before it is padded: there a letter is one
        // character, so every code fills MGCD.length places and the tab stands in the same column.
        std::string code = from_utf8(article[DBMG::MGCD]);
        code.resize(DBMG::MGCD.length, ' ');
        const rules::Dec on_hand = giacenza(rules::stock_on_hand(article));
        file.write(code + '\t' + on_hand.at(rules::settings().quantity_decimals).text() + "\r\n");
    }
    // A scan that broke off leaves the loop like one that reached its end; only its result tells
    // them apart.
    return articles.result();
}

Result glimber_esegui_export()
{
    note_transfer(journal_code, id("EXPO"), 0, 0, "export");
    FileSpec folder;
    if (const Result found = outgoing_folder(folder); !found.ok())
        return found;
    OutFile file(folder + file_name);
    Result result = write_stock(file);
    if (result.ok())
        result = file.commit();
    if (!result.ok())
        return result;
    const Result sent
        = transfer(id("UPLD"), [path = file.path()](const Kt2InetSession& server, const std::string& base) {
              return put_whole_file(server, path, base + "out/" + file_name);
          });
    note_transfer(id("UPLD"), id("UPLD"), 999, sent, {});
    // Only a file that was sent goes into "Old". One that failed stays in the folder, where
    // last_sent finds it first and the next export replaces it.
    return sent.ok() ? xx_put_file_in_old(file.path()) : sent;
}

// ---- His

namespace {

struct PartnerStock {
    std::string article;
    std::optional<rules::Dec> on_hand;  // none: not a figure
};

}

// The newest file that we have sent, or were about to.
static std::vector<std::byte> last_sent()
{
    std::vector<std::byte> content;
    FileSpec folder;
    if (!outgoing_folder(folder).ok())
        return content;
    const FileSpec waiting = folder + file_name;
    // The waiting file goes before those put away, since an upload that failed may still have
    // reached the server. Without either the content stays empty.
    ignore(read_file(FAFileExists(waiting) ? waiting : last_in_old(folder, file_name), content),
        "nothing was sent yet");
    return content;
}

static bool holds(const FileSpec& file, const std::vector<std::byte>& expected)
{
    std::vector<std::byte> content;
    return read_file(file, content).ok() && content == expected;
}

// Where the server links the folders of two sides, his file lies in "in/". Partners who name the same folder
// share "out/": there ours may still wait for him.
static Result fetch_his(const Kt2InetSession& server, const std::string& base, const FileSpec& folder,
    const std::vector<std::byte>& ours)
{
    std::vector<std::string> arrived;
    const Result listed = names_on_server(server, base + "in/", arrived);
    // A refusal or a missing folder is taken to mean that there is no "in/", and "out/" is tried.
    // Any other failure, such as a lost connection, says nothing about the folders and ends the
    // fetch.
    if (!listed.ok() && listed != transfer_error::refused && listed != file_error::not_found)
        return listed;
    const std::string there = base + (listed.ok() ? "in/" : "out/") + file_name;
    if (const Result got = Kt2INET_FTPGetFileEx(server, there, folder); !got.ok())
        return got;
    // From the shared folder our own file may come back. Then only the copy here is dropped: the
    // one on the server stays for the partner, and the caller hears that there is nothing to
    // fetch.
    if (!listed.ok() && holds(folder + file_name, ours)) {
        const Result dropped = FADelete(folder + file_name);
        return dropped.ok() ? Result {file_error::not_found} : dropped;
    }
    // Deleted only once it is here. If that fails the whole fetch counts as failed, and nothing is
    // imported.
    return Kt2INET_FTPDeleteFile(server, there);
}

static Result read_stock(const FileSpec& file, std::vector<PartnerStock>& stock)
{
    const int decimals = rules::settings().quantity_decimals;
    TextLines lines(file);
    while (const std::string* line = lines.next()) {
        std::string_view rest = *line;
        // next_field takes its field off the front of rest, so the two calls must keep the order
        // of the columns. A quantity that is no figure is kept, so that store_one can refuse it by
        // its article.
        const std::string article(trim(next_field(rest)));
        const std::string quantity = next_field(rest);
        if (!article.empty())
            stock.push_back({article, figure_in(quantity, decimals)});
    }
    return lines.result();
}

static Result store_one(const PartnerStock& stock)
{
    const auto article = find_record(as_on_file(DBMG::by_code, stock.article));
    // The missing article is asked about before the quantity: a bad figure of one that we don't
    // have isn't counted as refused.
    if (article.missing())
        return 0;
    if (!stock.on_hand)
        return refusal::invalid_value;
    const Result stored = article.failed()
        ? article.result
        : change_card<DBMG::Stored>(article.id, [&](Record<DBMG::Stored>& card) {
              card.set(DBMG::supplier_has, *stock.on_hand).set(DBMG::supplier_asked_on, today());
              return Result {0};
          });
    return stored.ok() ? Result {1} : stored;
}

// A few hundred at a time: colleagues save between them.
static Result store_stock(const std::vector<PartnerStock>& stock, std::int32_t& refused)
{
    constexpr std::size_t batch = 200;
    constexpr Code place = static_cast<Code>(-20111);
    PleaseWait wait(MGetString(text_id::XQDO), static_cast<std::int32_t>(stock.size()));
    std::int32_t count = 0;
    // 500 lines go in three transactions, of 200, 200 and 100. Where a commit fails the earlier
    // ones stay stored, and the rest isn't tried.
    for (std::size_t from = 0; from < stock.size(); from += batch) {
        Transaction transaction;
        for (std::size_t i = from; i < std::min(from + batch, stock.size()); ++i) {
            wait.step();
            const Result stored = store_one(stock[i]);
            if (!stored.ok()) {
                ++refused;
                ignore(ZRTAdd_Internal_Err(DBMG::code, stored, place, stock[i].article),
                    "the other articles follow");
            }
            // 1 for a stored article, 0 for one that we don't have; a negative code of a failure
            // mustn't lower the count.
            count += std::max(stored.code, 0);
        }
        if (const Result committed = transaction.commit(); !committed.ok())
            return committed;
    }
    return count;
}

static Result glimber_star_do_import(const FileSpec& file, std::int32_t& refused)
{
    std::vector<PartnerStock> stock;
    if (const Result read = read_stock(file, stock); !read.ok())
        return read;
    // -1 stands for a file without a single code, which the menu line tells like a missing file.
    return stock.empty() ? Result {-1} : store_stock(stock, refused);
}

Result glimber_esegui_import(std::int32_t& refused)
{
    refused = 0;
    note_transfer(journal_code, id("IMPO"), 0, 0, "import");
    FileSpec folder;
    if (const Result found = incoming_folder(folder); !found.ok())
        return found;
    const Result got = transfer(
        id("DWNL"), [folder, ours = last_sent()](const Kt2InetSession& server, const std::string& base) {
            return fetch_his(server, base, folder, ours);
        });
    if (!got.ok())
        return got;
    const Result stored = glimber_star_do_import(folder + file_name, refused);
    // Put away whether or not it could be stored, or the same file would still lie there at the
    // next import. A failure to store is told before one to put away.
    const Result put_away = xx_put_file_in_old(folder + file_name);
    return stored.ok() && !put_away.ok() ? put_away : stored;
}

// ---- The menu lines

bool has_exchange_server()
{
    return !dati_conf_qvlk().text(LinkSettings::exchange_host).empty() && exchanges_open_archive();
}

void send_stock_to_partner()
{
    if (tell_failure(glimber_esegui_export(), MGetString(text_id::XQSN)).ok())
        say_outcome(MGetString(text_id::XQSS));
}

void fetch_stock_of_partner()
{
    std::int32_t refused = 0;
    const Result result = glimber_esegui_import(refused);
    if (result == file_error::not_found || result == -1)
        say_outcome(MGetString(text_id::XQSE));
    else if (tell_failure(result, MGetString(text_id::XQSF)).ok())
        say_outcome(MGetString(text_id::XQSR, {std::to_string(result.code)})
            + (refused ? "\n\n" + MGetString(text_id::XQSP, {std::to_string(refused)}) : ""));
}

}
