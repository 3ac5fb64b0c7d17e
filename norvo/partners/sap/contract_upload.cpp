/*
 * Sends the contract files from the archive's folder to an FTP server and tells a person which
 * ones arrived. The access data come from a text file in the same folder. The transfer runs as
 * side work and reports file by file into a list shared with the waiting side, which then becomes
 * journal lines and a count. The bank's files go first, and a stop among them keeps the office's
 * from being started.
 */
#include "norvo/partners/sap/contract_upload.h"

#include "common/partners-sap.h"
#include "norvo/exchange/schedule.h"
#include "norvo/exchange/side_work.h"
#include "norvo/exchange/transfer_journal.h"
#include "norvo/partners/sap/contracts.h"
#include "norvo/session/paths.h"
#include "norvo/session/text_lines.h"

#include <mutex>

namespace norvo::sap {

// Either of these would meet the next file too, so send() gives up when the first one ends this
// way. Other failures concern a single file.
static bool lets_nobody_in(Result result)
{
    return result == transfer_error::login_refused || result == transfer_error::no_connection;
}

namespace {

// Those of the bank, then those of the office, whose two contracts count alike.
class Uploading {
public:
    // Keeps references to all but the pause, so the arguments must outlive the object.
    Uploading(const Kt2InetSession& server, const std::string& folder, std::chrono::milliseconds pause,
        const std::function<void(const UploadedFile&)>& tell)
        : server(server)
        , folder(folder)
        , pause(pause)
        , tell(tell)
    {
    }

    void send(Contract::Of of)
    {
        bool is_first = true;
        int number = 1;
        for (const Contract& contract : contracts) {
            if (contract.of != of)
                continue;
            // Set anew for each contract of the office: if the first sends 6, 7 and 8, the second
            // begins at 6 again. The bank's numbers run on from 1.
            if (of == Contract::Of::office)
                number = 6;
            for (const std::string_view name : {contract.consignees, contract.orders, contract.serials}) {
                if (name.empty())
                    continue;
                // Between two files, never before the first.
                if (!is_first)
                    std::this_thread::sleep_for(pause);
                const Result sent = Kt2INET_FTPPutFile(
                    server, folder + std::string(name), std::string(contract.folder) + std::string(name));
                // Told once, with number 0 and no name, which marks a report that is about no
                // file. It isn't a stop, so the other kind of contract is still tried.
                if (is_first && lets_nobody_in(sent))
                    return tell({0, "", sent});
                tell({number++, std::string(name), sent});
                // Checked after telling, so the interrupted file is in the report as well. Any
                // other failure lets the next file have its turn.
                if (sent == stopped_by_caller) {
                    is_stopped = true;
                    return;
                }
                is_first = false;
            }
        }
    }

    bool is_stopped = false;

private:
    const Kt2InetSession& server;
    const std::string& folder;
    const std::chrono::milliseconds pause;
    const std::function<void(const UploadedFile&)>& tell;
};

}

void upload_contract_files(const Kt2InetSession& server, const std::string& folder,
    std::chrono::milliseconds pause, const std::function<void(const UploadedFile&)>& tell)
{
    Uploading uploading(server, folder, pause, tell);
    uploading.send(Contract::Of::bank);
    if (!uploading.is_stopped)
        uploading.send(Contract::Of::office);
}

static int files_to_send()
{
    int count = 0;
    // Must agree with send(), which skips a contract's empty serials name.
    for (const Contract& contract : contracts)
        count += contract.serials.empty() ? 2 : 3;
    return count;
}

// ---- With the archive

Kt2InetSession contract_server(const std::string& folder)
{
    constexpr std::size_t longest = 128;
    const std::string path = folder + "ftp_access.txt";
    Kt2InetSession server;
    if (FAFileExists(path) == 1)
        keep_private(path);  // it holds the password
    TextLines lines(path);
    if (!lines.result().ok()) {
        Kt2Err(lines.result(), id("UPF1"), path, 0);
        return server;
    }
    // The order of the lines in the file: host, user, password, each cut to 128 characters.
    for (const auto& [value, context] : {std::pair(&server.host, id("UPF2")),
             std::pair(&server.user, id("UPF3")), std::pair(&server.password, id("UPF4"))}) {
        if (const std::string* const line = lines.next())
            *value = line->substr(0, longest);
        else
            Kt2Err(lines.result().ok() ? file_error::end_of_file : lines.result().code, context, path, 0);
    }
    return server;
}

// Even a server that hangs leaves what it has taken before.
static std::vector<UploadedFile> send_while_waiting(const Kt2InetSession& server, const std::string& folder)
{
    struct Told {
        std::mutex mutex;
        std::vector<UploadedFile> files;
    };
    constexpr std::chrono::seconds pause {1};
    // The work may go on after the waiting has ended. It therefore shares ownership of the list
    // and holds copies of server and folder, none of which may depend on this function's stack.
    const auto told = std::make_shared<Told>();
    const Result ended = transfer_while_waiting([told, server, folder, pause](const CopyProgress& progress) {
        Kt2InetSession watched = server;
        watched.progress = progress;
        upload_contract_files(watched, folder, pause, [&](const UploadedFile& file) {
            const std::lock_guard guard(told->mutex);
            told->files.push_back(file);
        });
        return Result(0);
    });
    // Needed even now, as a transfer left hanging could still add to the list.
    const std::lock_guard guard(told->mutex);
    // Shaped like a refused login, number 0 and no name, so note_uploads() treats it as a failure
    // of the whole transfer.
    if (!ended.ok())
        told->files.push_back({0, "", ended});
    return told->files;
}

int note_uploads(std::span<const UploadedFile> files, PartnerJournal& journal)
{
    int arrived = 0;
    for (const UploadedFile& file : files) {
        // Without a name the report concerns the connection: it is noted under other codes, and
        // the journal gets the reason alone.
        const bool is_file = !file.name.empty();
        note_transfer(is_file ? id("UPLD") : id("FTPS"), is_file ? id("UPLD") : id("TART"), file.number,
            file.result.code, file.name);
        arrived += file.result.ok();
        const std::string why = file.result.ok() ? "" : transfer_failure_in_words(file.result.code);
        const std::string said = file.result.ok() ? MGetString(text_id::KPUY, {file.name})
            : is_file                             ? MGetString(text_id::KPUN, {file.name, why})
                                                  : why;
        if (journal.lines().empty() || journal.lines().back() != said)  // both contracts' server is away
            journal.add(said);
    }
    return arrived;
}

}

void upload_kpz()
{
    using namespace norvo;
    const std::string folder = FAResolveFileSpec(zrt_udp.company_file);
    PartnerJournal journal(MGetString(text_id::KPUT));
    const int arrived
        = sap::note_uploads(sap::send_while_waiting(sap::contract_server(folder), folder), journal);
    // Also counts files that were never tried: with 5 arrived out of 12, 7 are missing, whether
    // they failed or a stop came first.
    const int missing = sap::files_to_send() - arrived;
    journal.show(MGetString(text_id::KPUS, {std::to_string(arrived), std::to_string(missing)}), "");
}
