/*
 * Carries files to and from real servers and compares both sides afterwards: what the calls
 * return, and what then lies in the folders. The FTP tests share a fixture with one session; the
 * others start servers of their own, some of which break off their first file. A transfer that
 * fails must leave the file that was there before, or none at all. The last test needs no server
 * and shows that sessions start only from an open record.
 */
#include "tests/transfers/file_server.h"

#include <gtest/gtest.h>

static const std::string large(300'000, 'x');

// The order of the members counts: session is made from server, whose constructor has waited for
// the port by then. Each test gets a fresh server and an empty folder.
struct OverFtp : testing::Test {
    FileServer server;
    Scratch here;
    Kt2InetSession session = server.session();
};

TEST_F(OverFtp, carries_whole_files_both_ways)
{
    write_text(here / "listino.txt", large);
    // The space, the percent sign, the accent, # and ? have a meaning or need escaping in
    // addresses, yet must arrive as they are.
    EXPECT_EQ(put_whole_file(session, here / "listino.txt", "listino 50% è#?.txt"), 0);
    std::vector<std::string> names;
    EXPECT_EQ(names_on_server(session, "", names), 0);
    EXPECT_EQ(names, std::vector<std::string> {"listino 50% è#?.txt"});
    EXPECT_EQ(Kt2INET_FTPGetFileEx(session, "/listino 50% è#?.txt", here.folder, "back.txt"), 0);
    EXPECT_EQ(contents_of(here / "back.txt"), large);
    EXPECT_EQ(Kt2INET_FTPDeleteFile(session, "/listino 50% è#?.txt"), 0);
    EXPECT_TRUE(std::filesystem::is_empty(server.folder));
}

TEST_F(OverFtp, lists_and_renames_in_folders)
{
    write_text(server.folder / "in/a.txt", "a");
    std::filesystem::create_directory(server.folder / "out");
    std::vector<std::string> names;
    EXPECT_EQ(names_on_server(session, "out/", names), 0);
    EXPECT_TRUE(names.empty());
    // A missing folder is refused, while the empty one above gives 0 and no names.
    EXPECT_EQ(names_on_server(session, "gone/", names), transfer_error::refused);
    EXPECT_EQ(rename_on_server(session, "in/a.txt", "out/b.txt"), 0);
    EXPECT_EQ(names_on_server(session, "/out", names), 0);
    EXPECT_EQ(names, std::vector<std::string> {"b.txt"});
    write_text(here / "c.txt", "c");
    // A target that ends in a slash takes the local name: out/ becomes out/c.txt.
    EXPECT_EQ(Kt2INET_FTPPutFile(session, here / "c.txt", "out/"), 0);
    EXPECT_EQ(is_on_server(session, "out/c.txt"), 1);
    EXPECT_EQ(is_on_server(session, "out/b.txt"), 1);
    EXPECT_EQ(is_on_server(session, "in/a.txt"), 0);
}

TEST_F(OverFtp, says_what_went_wrong)
{
    write_text(here / "mine.txt", "mine");
    EXPECT_EQ(Kt2INET_FTPGetFile(session, "missing.txt", here / "mine.txt"), file_error::not_found);
    // The failed download has not touched the file that it was to replace.
    EXPECT_EQ(contents_of(here / "mine.txt"), "mine");
    EXPECT_EQ(Kt2INET_FTPGetFile(session, "a.txt", here / "none.txt"), file_error::not_found);
    EXPECT_EQ(Kt2INET_FTPDeleteFile(session, "missing.txt"), transfer_error::refused);
    EXPECT_EQ(rename_on_server(session, "missing.txt", "b.txt"), transfer_error::refused);
    EXPECT_EQ(Kt2INET_FTPGetFileEx(session, "in/..", here.folder), file_error::bad_name);
    // A line end within a name would end the FTP command and begin a second one, so such a name is
    // refused.
    EXPECT_EQ(Kt2INET_FTPDeleteFile(session, "a\r\nDELE b"), file_error::bad_name);

    Kt2InetSession stranger = session;
    stranger.password = "altra";
    EXPECT_EQ(Kt2INET_FTPPutFile(stranger, here / "mine.txt", "a.txt"), transfer_error::login_refused);
    EXPECT_EQ(Kt2INET_FTPDeleteFile(stranger, "a.txt"), transfer_error::login_refused);
    stranger.host = "127.0.0.1:1";
    EXPECT_EQ(Kt2INET_FTPPutFile(stranger, here / "mine.txt", "a.txt"), transfer_error::no_connection);
    EXPECT_EQ(Kt2INET_FTPDeleteFile(stranger, "a.txt"), transfer_error::no_connection);
}

TEST_F(OverFtp, stops_when_asked)
{
    write_text(server.folder / "a.txt", large);
    // True asks the transfer to stop. No part of the file may stay behind.
    session.progress = [](std::int64_t, std::int64_t) { return true; };
    EXPECT_EQ(Kt2INET_FTPGetFileEx(session, "a.txt", here.folder), stopped_by_caller);
    EXPECT_TRUE(std::filesystem::is_empty(here.folder));
}

TEST(Transfers, leave_nothing_of_a_file_that_breaks_off)
{
    const Scratch here;
    write_text(here / "a.txt", "before");
    write_text(here / "large.txt", large);
    // The 1 makes the first file break off in its middle.
    FileServer sending(FileServer::Kind::ftp, 1);
    write_text(sending.folder / "a.txt", large);
    EXPECT_EQ(Kt2INET_FTPGetFile(sending.session(), "a.txt", here / "a.txt"), transfer_error::broken_off);
    EXPECT_EQ(contents_of(here / "a.txt"), "before");

    FileServer receiving(FileServer::Kind::ftp, 1);
    EXPECT_LT(put_whole_file(receiving.session(), here / "large.txt", "b.txt"), 0);
    EXPECT_FALSE(std::filesystem::exists(receiving.folder / "b.txt"));

    FileServer pages(FileServer::Kind::http, 1);
    write_text(pages.folder / "a.txt", large);
    const Kt2InetSession session = pages.session(TransferKind::http);
    EXPECT_EQ(Kt2INET_HTTPGetFile(session, "a.txt", here / "a.txt", file_mode::replace_old),
        transfer_error::broken_off);
    EXPECT_EQ(contents_of(here / "a.txt"), "before");
    // Only the first file was cut, so the same request now brings all 300,000 bytes, and
    // replace_old lets them take the old file's place.
    EXPECT_EQ(Kt2INET_HTTPGetFile(session, "a.txt", here / "a.txt", file_mode::replace_old), 0);
    EXPECT_EQ(contents_of(here / "a.txt"), large);
}

TEST(Transfers, fetch_pages_but_no_error_page)
{
    const Scratch here;
    FileServer server(FileServer::Kind::http);
    write_text(server.folder / "perché #1 no.txt", "ecco");
    const Kt2InetSession session = server.session(TransferKind::http);
    std::vector<std::byte> data;
    EXPECT_EQ(Kt2INET_HTTPGetData(session, "/perché #1 no.txt?a=1&b=%20", data), 0);
    EXPECT_EQ(data.size(), 4);
    EXPECT_EQ(Kt2INET_HTTPGetData(session, "missing", data), file_error::not_found);
    // Still the four bytes of the first answer: a failed request leaves the caller's data alone.
    EXPECT_EQ(data.size(), 4);
    EXPECT_EQ(Kt2INET_HTTPGetFile(session, "missing", here / "a.txt"), file_error::not_found);
    EXPECT_TRUE(std::filesystem::is_empty(here.folder));
    write_text(server.folder / "listini/marzo.txt", "prezzi");
    // The local name comes from the path before the question mark, so the slash in the query
    // doesn't count.
    EXPECT_EQ(Kt2INET_HTTPGetFile(session, "listini/marzo.txt?a=/b", here.folder), 0);
    EXPECT_EQ(contents_of(here / "marzo.txt"), "prezzi");
}

TEST(Transfers, want_an_open_record)
{
    Kt2InetRecord internet;
    Kt2InetSession server;
    EXPECT_EQ(Kt2INET_FTPStart(internet, server, "localhost"), not_found);
    EXPECT_EQ(Kt2INETOpen(internet), 0);
    EXPECT_EQ(Kt2INET_HTTPStart(internet, server, "localhost", "anna", "segreta"), 0);
    EXPECT_EQ(server.password, "segreta");
}
