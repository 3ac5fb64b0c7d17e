// Two installations pass each other files through a folder on an FTP server: each file whole and once,
// whatever breaks on the way.
//
// Who sends puts "out/DATETIME-NAME" there, and keeps his file under that name until it has arrived: another
// attempt sends the same one again. Who fetches from "in/" keeps what he took under its name too, in "Old",
// and passes it over when it comes again. On the server the "in" of each side is the "out" of the other, and
// its "in_mix.txt" the other's "in_tx.txt", which is there while that side is at work.
#pragma once

#include "kt4/transfers/transfers.h"

#include <chrono>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

// In the order in which they travel. `selected_by`: its bit in the setting of what is fetched; 0 = never
// read.
struct ExchangeFile {
    int number;  // in the archive's journal
    int selected_by;
    std::string_view name;
};
inline constexpr ExchangeFile exchange_files[] = {
    {2, 0x20, "100_auto_export.txt"},
    {3, 0x01, "200_carscarico.txt"},
    {4, 0x02, "300_docfiscali.txt"},
    {5, 0x04, "400_ordclienti.txt"},
    {6, 0x08, "500_ordfornito.txt"},
    {7, 0x10, "600_primanota.txt"},
    {8, 0x40, "700_scontrini.txt"},
    {9, 0, "800_lotti.txt"},
    {10, 0x7F, "900_richieste.txt"},
};

// Behind the name of one that is being read, or was read in part.
inline constexpr std::string_view reading_ending = ".reading";
inline constexpr std::string_view waiting_ending = ".waiting";

namespace exchange_error {
inline constexpr std::int32_t no_marker = -7035;
inline constexpr std::int32_t other_side_works = -7036;  // nothing was done; a little later it may be
inline constexpr std::int32_t empty_file = -7037;        // it isn't sent
}

struct FileExchange {
    Kt2InetSession server;
    std::string base;                        // stands before each path on the server: "sede/"
    FileSpec marker;                         // made when it is missing
    FileSpec folder;                         // the outgoing or the incoming one
    std::string stamp;                       // date and time, "270226140000": new files get it
    int selection = 0;                       // what is fetched
    std::chrono::milliseconds pause {1000};  // between two steps, as the other side looks at the markers
};

struct TransferReport {
    struct File {
        int number;
        std::string name;
        Result result;
        bool is_readable = true;  // here
    };
    Result result = 0;  // of the first thing that went wrong; an empty file only when nothing else did
    std::vector<File> files;
    std::optional<Result> marker_removed;  // none: it was never set
};

// These two touch neither archive nor windows: a thread may run them.
TransferReport cli_ftp_upload(const FileExchange& exchange);
TransferReport cli_ftp_download(const FileExchange& exchange);
TransferReport upload_one_file(const FileExchange& exchange, const ExchangeFile& file);  // without markers

// Main thread, after each of them: what has arrived there goes into "Old"; what has come here is added to the
// files that wait to be read, under their plain names. Whoever reads that folder calls the second one first.
void put_sent_files_away(const FileSpec& outgoing, const TransferReport& report);
Result join_fetched_files(const FileSpec& incoming);

// Another archive goes on with the exchange: what waits in such a folder, to leave or to be read, goes into
// its own, and stands behind what waits there.
Result move_waiting_files(const FileSpec& from, const FileSpec& to);

}
