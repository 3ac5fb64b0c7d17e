// Invoices that come through the network service.
#include "clerks.h"
#include "records/DBPA.h"
#include "records/DBPN.h"
#include "sales_fixture.h"
#include "tests/database/cable.h"

namespace norvo {

using SeveralUsers = Sales;

// The invoices left in the archive are checked against the counter, the stock, the open items and
// the customer's balance, which must all agree although half of the clients died at an arbitrary
// moment.
TEST_F(SeveralUsers, sixteen_clients_confirm_invoices_while_some_are_killed)
{
    constexpr int clients = 16;
    const Document model = draft("FT", 12, hotel, {{"TAZ", 1}});
    const Dec at_first = on_hand("TAZ");
    Clerks clerks(clients, model);
    // One place more than there are clerks; once they have stopped, the count of clients has to
    // come down to that one.
    const Served served({.capacity = {.clients = clients + 1}});
    clerks.start(served.server);
    ASSERT_TRUE(comes_true([&] { return clerks.at_work() == clients; }));
    for (int killed = 0; killed < clients / 2; ++killed) {
        const int so_far = clerks.confirmed();
        // Five more confirmations before each kill show that the others carry on after the one
        // before. With eight kills, at least forty invoices are confirmed.
        ASSERT_TRUE(comes_true([&] { return clerks.confirmed() >= so_far + 5; }));
        clerks.kill_one();
    }
    ASSERT_TRUE(clerks.stop());
    ASSERT_TRUE(comes_true([] { return ZRTClientNum() == 1; }));

    std::vector<std::int32_t> numbers;
    const auto documents = all(DBDF::by_internal_number());
    for (const auto& head : documents)
        if (head[DBDF::confirmed])
            numbers.push_back(head[DBDF::number]);
    std::ranges::sort(numbers);
    const auto count = static_cast<std::int32_t>(numbers.size());
    // Sorted, the numbers must be 1 to count: 1, 2, 4 would fail against 1, 2, 3.
    EXPECT_TRUE(std::ranges::equal(numbers, std::views::iota(1, count + 1))) << "none twice, no gap";
    // A client may be killed after its invoice was confirmed but before that was counted, hence at
    // least and not exactly.
    EXPECT_GE(count, clerks.confirmed());
    EXPECT_EQ(find_record(TBTD::by_code("02"))[TBTD::TDu1], count);
    // Counts unconfirmed documents too: an invoice takes its cup from the stock when it is saved.
    EXPECT_EQ(on_hand("TAZ"), at_first - Dec(static_cast<std::int32_t>(documents.size())));

    Dec invoiced;
    for (const auto& head : documents)
        invoiced = invoiced + (head[DBDF::confirmed] ? head[DBDF::total].euro : Dec());
    Dec owed;
    for (const auto& item : all(DBPA::by_number()))
        owed = owed + item[DBPA::balance].euro;
    EXPECT_EQ(std::ssize(all(DBPN::by_number())), count);
    EXPECT_EQ(owed, invoiced);
    EXPECT_EQ(find_record(DBCF::by_code(hotel))[DBCF::open_items].euro, owed);
}

TEST_F(SeveralUsers, a_card_whose_save_was_never_answered_is_not_stored_twice)
{
    const std::int32_t model = saved(draft("FT", 12, hotel, {{"TAZ", 1}})).number();
    const Served served;
    Cable cable(served.server);
    ZRTSetServer(&cable.end);
    ASSERT_GT(ZRTInternalLogin(0), 0);
    ASSERT_GE(ZRTClientSetREF(zrt_udp.warehouse), 0);
    OpenCard card(archive(DBDF::code));
    // Counts under a login of its own, apart from the card's. A failed login gives 0, which can't
    // pass as one more than before.
    const auto stored = [] {
        return std::async([] {
            return ZRTInternalLogin(0).ok() ? all(DBDF::by_internal_number()).size() : 0;
        }).get();
    };

    // The cable breaks at each answer of a save in turn. How many there are depends on what the client has
    // kept, so one pass may miss that of the commit.
    for (int answers = 0, saves = 0; saves < 200; ++saves) {
        const std::size_t before = stored();
        ASSERT_TRUE(comes_true([&] { return card.show(model).ok(); })) << "the last cut may still be felt";
        card.start_copy();
        cable.loses_answer_after(answers);
        Result result = card.save();
        const bool was_cut = cable.mend();
        const auto is_settled = [&] { return result.ok() || result == database::code::stored_already; };
        // After a cut the client can't know whether the card was stored, so it saves again until
        // it is told either that it is now or that it was already.
        EXPECT_TRUE(comes_true([&] { return is_settled() || (result = card.save(), is_settled()); }));
        EXPECT_TRUE(result.ok() || card.save() == database::code::stored_already);
        EXPECT_EQ(stored(), before + 1) << answers;
        if (!was_cut && database::last_lost_write() != 0)
            break;
        // Cuts at answer 0, 1, 2 and so on until a save gets through whole, then starts over.
        answers = was_cut ? answers + 1 : 0;
    }
    EXPECT_NE(database::last_lost_write(), 0) << "one of them was the answer to the commit";
    card.leave();
    // The logout still needs the cable, and the server pointer must be cleared before the cable
    // goes out of scope.
    ignore(ZRTLogout(), "closing");
    ZRTSetServer(nullptr);
}

}
