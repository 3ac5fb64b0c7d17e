/*
 * Passes files between two branches by way of a server and checks that each arrives whole, once
 * and in order, even when a transfer breaks. The upload takes files from the sender's outgoing
 * folder, the download brings them into the receiver's incoming folder, and join_fetched_files()
 * then adds them to the file that waits there under its plain name. A marker on the server keeps
 * the two sides from working at the same time. Most tests use a server kept in a scratch folder
 * that counts its calls, so a fault can be set for one exact call.
 */
#include "norvo/exchange/file_exchange.h"

#include "tests/transfers/branches.h"
#include "tests/transfers/folder_transfers.h"

#include <gtest/gtest.h>

#include <map>

namespace norvo {

// Two branches whose folders on the server are linked with each other.
class Branches : public testing::Test {
protected:
    // The scratch folder is a member, so it exists before this body runs.
    Branches() { link_branches(scratch.folder / "server"); }

    // A process of that side, which begins at this second of the day.
    FileExchange side(const std::string& name, const char* folder, int second) const
    {
        // Asking for a side also creates its folder, so tests can write into it at once. The
        // folder name ends in a slash because file names are appended to it directly. The stamp is
        // the base number plus the second: second 5 gives 270226140005.
        std::filesystem::create_directories(scratch.folder / name / folder);
        FileExchange exchange;
        exchange.server.host = "localhost";
        exchange.base = name + '/';
        exchange.marker = scratch.folder / name / "in_tx.txt";
        exchange.folder = (scratch.folder / name / folder).string() + '/';
        exchange.stamp = std::to_string(270226140000 + second);
        exchange.selection = 0x7F;
        exchange.pause = {};
        return exchange;
    }

    // Looks only at sede2, so the receiver in these tests has to be that branch with its incoming
    // folder.
    std::string waiting(const std::string& name) const
    {
        return contents_of(scratch.folder / "sede2/incoming" / name);
    }

    Scratch scratch;
};

static const std::string stock = "200_carscarico.txt";
static const std::string entries = "600_primanota.txt";

// The n-th call to the server, of either side, goes wrong, for all n; what follows succeeds.
TEST_F(Branches, pass_each_file_whole_and_once_whatever_breaks)
{
    // Each kind of fault is chosen through a pointer to its counter. The loop starts with calls at
    // 1 so that the first round runs, and each round then stores how many calls it made. With 40
    // calls counted, the fault moves from call 1 up to call 40.
    for (int FolderTransfers::*const fault :
        {&FolderTransfers::failing, &FolderTransfers::cut, &FolderTransfers::killing})
        for (int broken = 1, calls = 1; broken <= calls; ++broken) {
            // Every round starts from empty folders and fresh links, or files left by the previous
            // fault would be counted in this one.
            std::filesystem::remove_all(scratch.folder);
            link_branches(scratch.folder / "server");
            FolderTransfers server(scratch.folder / "server");
            server.*fault = broken;
            for (int run = 0; run < 6; ++run) {
                // The count is taken before the last run makes its own calls, so it covers the
                // five runs in which the fault may fall.
                if (run == 5)  // the last run puts all right
                    calls = server.calls;
                const FileExchange sender = side("sede1", "outgoing", run);
                // Appending matters: a load that could not be sent earlier is still in the file,
                // and the new one has to follow it.
                if (run < 3)
                    std::ofstream(sender.folder + stock, std::ios::app) << "load " << run << '\r';
                if (run == 1)
                    write_text(sender.folder + entries, "entry\r");
                const FileExchange receiver = side("sede2", "incoming", run);
                // The upload is finished before its files are put away. If it is killed, the
                // exception skips both the putting away and the download of this run, as the end
                // of a process would, and the next run finds what was left.
                try {
                    put_sent_files_away(sender.folder, cli_ftp_upload(sender));
                    ignore(cli_ftp_download(receiver).result, "the next run goes on");
                } catch (const FolderTransfers::Killed&) {
                }
                // Joining stands outside the try block, so it also runs after a kill and has to
                // cope with whatever the download left behind.
                ASSERT_EQ(join_fetched_files(receiver.folder), 0);
            }
            ASSERT_EQ(waiting(stock), "load 0\rload 1\rload 2\r") << "call " << broken;
            ASSERT_EQ(waiting(entries), "entry\r") << "call " << broken;
            ASSERT_TRUE(std::filesystem::is_empty(scratch.folder / "server/sede1/out")) << "call " << broken;
            ASSERT_FALSE(std::filesystem::exists(scratch.folder / "server/sede1/in_tx.txt"))
                << "call " << broken;
        }
}

TEST_F(Branches, keep_their_files_when_the_new_folder_is_out_of_reach)
{
    const std::string folder = side("sede1", "outgoing", 0).folder;
    write_text(folder + stock, "load\r");
    // The link names itself as its target, so the path can be neither opened nor created as a
    // folder.
    std::filesystem::create_symlink("nowhere", scratch.folder / "nowhere");
    EXPECT_LT(move_waiting_files(folder, scratch / "nowhere/"), 0);
    EXPECT_EQ(contents_of(folder + stock), "load\r");
}

// The sender was killed between the last byte and his own note of it; the receiver has read the file since.
TEST_F(Branches, pass_over_a_file_that_comes_again)
{
    FolderTransfers server(scratch.folder / "server");
    const FileExchange sender = side("sede1", "outgoing", 1);
    const FileExchange receiver = side("sede2", "incoming", 2);
    write_text(sender.folder + stock, "load\r");
    // put_sent_files_away() is not called, so the file stays in the outgoing folder and the second
    // upload sends it again under the same stamp. Because the joined copy is removed after the
    // first pass, an empty result in the second shows that it was not taken twice.
    for (int attempt = 0; attempt < 2; ++attempt) {
        EXPECT_EQ(cli_ftp_upload(sender).result, 0);
        EXPECT_EQ(cli_ftp_download(receiver).result, 0);
        EXPECT_EQ(join_fetched_files(receiver.folder), 0);
        EXPECT_EQ(waiting(stock), attempt == 0 ? "load\r" : "");
        std::filesystem::remove(receiver.folder + stock);
    }
}

TEST_F(Branches, leave_on_the_server_what_may_have_come_before)
{
    FolderTransfers server(scratch.folder / "server");
    const auto there = scratch.folder / "server/sede1/out" / ("280226090000-" + stock);
    write_text(there, "load\r");
    const FileExchange receiver = side("sede2", "incoming", 0);
    // The link points to itself, so nothing can be looked up or stored under that name. The
    // download then has to fail and leave the file on the server; with the link gone, the next one
    // brings it.
    std::filesystem::create_symlink("Old", receiver.folder + "Old");  // it leads nowhere
    EXPECT_LT(cli_ftp_download(receiver).result, 0);
    EXPECT_TRUE(std::filesystem::exists(there));
    std::filesystem::remove(receiver.folder + "Old");
    EXPECT_EQ(cli_ftp_download(receiver).result, 0);
    EXPECT_EQ(join_fetched_files(receiver.folder), 0);
    EXPECT_EQ(waiting(stock), "load\r");
}

TEST_F(Branches, finish_a_joining_that_was_interrupted)
{
    const std::string folder = side("sede2", "incoming", 0).folder;
    // The two texts are the states before and after the new part was added, while the .joining
    // file still exists. In the first it must be added, in the second it must not be added again.
    // The length, 4 or 8, gives the two files different names.
    for (const std::string waits : {"old\r", "old\rnew\r"}) {
        write_text(folder + stock, waits);
        write_text(folder + std::to_string(270226140000 + waits.size()) + '-' + stock + ".joining", "new\r");
        EXPECT_EQ(join_fetched_files(folder), 0);
        EXPECT_EQ(waiting(stock), "old\rnew\r");
    }
}

TEST_F(Branches, give_way_to_each_other)
{
    FolderTransfers server(scratch.folder / "server");
    const FileExchange sender = side("sede1", "outgoing", 1);
    write_text(sender.folder + stock, "load\r");
    // The other branch's marker is on the server, so the upload stops with its own error and keeps
    // the file. Once the marker is gone, the same sender succeeds.
    write_text(scratch.folder / "server/sede2/in_tx.txt", "Remolo");
    EXPECT_EQ(cli_ftp_upload(sender).result, exchange_error::other_side_works);
    EXPECT_TRUE(std::filesystem::exists(sender.folder + stock));
    std::filesystem::remove(scratch.folder / "server/sede2/in_tx.txt");
    const TransferReport sent = cli_ftp_upload(sender);
    ASSERT_EQ(sent.files.size(), 1);
    EXPECT_EQ(sent.files[0].number, 3);
    EXPECT_EQ(sent.result, 0);
}

// An empty file is no failure of the server, and hides none.
TEST_F(Branches, tell_what_went_wrong_behind_an_empty_file)
{
    FolderTransfers server(scratch.folder / "server");
    const FileExchange sender = side("sede1", "outgoing", 1);
    write_text(sender.folder + stock, "");
    EXPECT_EQ(cli_ftp_upload(sender).result, exchange_error::empty_file);
    write_text(sender.folder + entries, "entry\r");
    const int before_file = 4;  // the other's marker, our own away and there, the other's again
    // Four calls come before the first file, so the fifth is the first that concerns a file. The
    // empty stock file is still there, yet the lost connection is the result to be reported, and
    // our own marker must still be taken away.
    server.failing = server.calls + before_file + 1;
    const TransferReport report = cli_ftp_upload(sender);
    EXPECT_EQ(report.result, transfer_error::no_connection);
    EXPECT_TRUE(report.marker_removed);
    // Now the very first call fails, the look at the other's marker. Our own has not been placed
    // yet, so none is reported as removed.
    server.failing = server.calls + 1;
    EXPECT_FALSE(cli_ftp_upload(sender).marker_removed);
}

// It is answered by what has arrived before it.
TEST_F(Branches, pass_a_request_when_nothing_is_left_behind)
{
    FolderTransfers server(scratch.folder / "server");
    const std::string requests = "900_richieste.txt";
    const FileExchange sender = side("sede1", "outgoing", 1);
    const FileExchange receiver = side("sede2", "incoming", 2);
    write_text(sender.folder + stock, "load\r");
    write_text(sender.folder + requests, "request\r");
    const int before_file = 4;
    // The failing call belongs to the stock file. The request may not go ahead of it, so the
    // folder on the server stays empty.
    server.failing = server.calls + before_file + 1;
    EXPECT_LT(cli_ftp_upload(sender).result, 0);
    EXPECT_TRUE(std::filesystem::is_empty(scratch.folder / "server/sede1/out"));
    EXPECT_EQ(cli_ftp_upload(sender).result, 0);
    // A download makes one more call before its files, for the list of names. The sixth call is
    // therefore the first file, and the request behind it must wait as well.
    server.failing = server.calls + before_file + 2;  // the names come first
    EXPECT_LT(cli_ftp_download(receiver).result, 0);
    EXPECT_EQ(join_fetched_files(receiver.folder), 0);
    EXPECT_EQ(waiting(requests), "");
    EXPECT_EQ(cli_ftp_download(receiver).result, 0);
    EXPECT_EQ(join_fetched_files(receiver.folder), 0);
    EXPECT_EQ(waiting(stock) + waiting(requests), "load\rrequest\r");
}

TEST_F(Branches, fetch_what_is_selected_oldest_first)
{
    FolderTransfers server(scratch.folder / "server");
    const auto there = scratch.folder / "server/sede1/out";
    // Stamps begin with the day, so as plain text 010326 would come before 280226. The expected
    // order is by date: February, March, and last the file without a stamp.
    write_text(there / ("010326090000-" + stock), "march\r");
    // This text has no carriage return at its end. Joining has to add one, or the March line would
    // run into it.
    write_text(there / ("280226090000-" + stock), "february");
    write_text(there / stock, "plain\r");
    write_text(there / entries, "entry\r");
    write_text(there / "900_richieste.txt", "request\r");
    write_text(there / "280226090000-800_lotti.txt", "lot\r");
    write_text(there / ("280226090000-" + stock + ".part"), "half");
    FileExchange receiver = side("sede2", "incoming", 0);
    receiver.stamp = "020326090000";
    receiver.selection = 0x01;
    EXPECT_EQ(cli_ftp_download(receiver).result, 0);
    EXPECT_EQ(join_fetched_files(receiver.folder), 0);
    EXPECT_EQ(waiting(stock), "february\rmarch\rplain\r");
    EXPECT_EQ(waiting("900_richieste.txt"), "request\r") << "it may ask for what is selected";
    EXPECT_TRUE(std::filesystem::exists(there / entries));
    EXPECT_FALSE(std::filesystem::exists(there / "280226090000-800_lotti.txt")) << "nobody ever reads it";
}

// The server that both know, with its own links, and one that dies in the middle of a file.
TEST_F(Branches, meet_on_a_real_server)
{
    FileServer ftp(FileServer::Kind::ftp, 2);  // the first file is the marker
    link_branches(ftp.folder);
    FileExchange sender = side("sede1", "outgoing", 1);
    FileExchange receiver = side("sede2", "incoming", 2);
    sender.server = receiver.server = ftp.session();
    const std::string large(200'000, 'x');
    write_text(sender.folder + stock, large + '\r');
    EXPECT_LT(cli_ftp_upload(sender).result, 0);
    EXPECT_EQ(cli_ftp_download(receiver).result, 0);
    // The broken upload left no complete file, so the receiver succeeds without taking anything. A
    // later upload sends the whole text.
    EXPECT_TRUE(std::filesystem::is_empty(receiver.folder));
    EXPECT_EQ(cli_ftp_upload(sender).result, 0);
    EXPECT_EQ(cli_ftp_download(receiver).result, 0);
    EXPECT_EQ(join_fetched_files(receiver.folder), 0);
    EXPECT_EQ(waiting(stock), large + '\r');
}

}
