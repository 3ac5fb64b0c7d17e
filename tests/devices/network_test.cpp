/*
 * Checks addresses, streams, datagrams and the list of interfaces, all within this machine.
 * Servers open on port 0, so the system picks a free one and the client's address is built from
 * server.port afterwards. A stream is followed from connecting to the reset after its other side
 * has left.
 */
#include "kt4/devices/network.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <thread>

using Bytes = std::vector<std::byte>;

TEST(Network, addresses_are_read_and_shown)
{
    NLAddress address;
    ASSERT_EQ(NLStringToAddress(network_kind::tcp, "192.168.1.10:8080", address), 0);
    EXPECT_EQ(NLAddressToString(address), "192.168.1.10:8080");
    const auto bytes = std::bit_cast<std::array<std::uint8_t, sizeof address>>(address);
    // The port stands high byte first, 0x1F * 256 + 0x90 = 8080, and the four numbers of the
    // address follow it.
    const std::uint8_t stored[] = {0, 0, 0, 0, 16, 2, 0x1F, 0x90, 192, 168, 1, 10};
    EXPECT_TRUE(std::equal(std::begin(stored), std::end(stored), bytes.begin()));
    // An address without a port is accepted and shown without one.
    ASSERT_EQ(NLStringToAddress(network_kind::udp, "10.0.0.1", address), 0);
    EXPECT_EQ(NLAddressToString(address), "10.0.0.1");
    EXPECT_EQ(NLStringToAddress(network_kind::tcp, "10.0.0", address), bad_argument);
    // A port must fit in 16 bits, so 70000 is refused.
    EXPECT_EQ(NLStringToAddress(network_kind::tcp, "10.0.0.1:70000", address), bad_argument);
    EXPECT_EQ(NLStringToAddress(5, "10.0.0.1", address), network_error::address_kind);
}

TEST(Network, bytes_go_both_ways_until_the_other_side_leaves)
{
    NLServer server;
    ASSERT_EQ(NLServerOpen(server, network_kind::tcp, 0, 0, Blocking::yes), 0);
    NLAddress place;
    ASSERT_EQ(NLStringToAddress(network_kind::tcp, "127.0.0.1:" + std::to_string(server.port), place), 0);
    NLClient client;
    ASSERT_EQ(NLClientOpen(client, network_kind::tcp, Blocking::yes), 0);
    NLConnection here, there;
    // The system completes the connection for a listening server before it is accepted, so one
    // thread can do both steps in this order.
    ASSERT_EQ(NLClientConnect(client, place, here), 0);
    ASSERT_EQ(NLServerAccept(server, there), 0);
    EXPECT_TRUE(NLAddressToString(there.peer).starts_with("127.0.0.1:"));

    Bytes sent(3'000'000, std::byte {7});  // more than the system takes at once
    // Writing needs a thread of its own: on this one it would wait for room that only the read
    // below can make.
    std::thread writer([&] { EXPECT_EQ(NLWriteNBytes(here, sent), std::ssize(sent)); });
    Bytes received(sent.size());
    EXPECT_EQ(NLReadNBytes(there, received), std::ssize(received));
    writer.join();
    EXPECT_EQ(received, sent);

    // From here a read on this blocking connection gives up when nothing comes, instead of waiting
    // for good.
    ASSERT_EQ(NLSetReadTimeOut(there, 10), 0);
    EXPECT_EQ(NLRead(there, received), network_error::would_block);
    EXPECT_EQ(NLClientDisconnect(here), 0);
    // The other side's orderly end reads as 0 bytes, not as an error.
    EXPECT_EQ(NLReadNBytes(there, received), 0);
    std::int32_t written = 0;
    // The first write can still succeed, because the reset comes only as the answer to it. Hence a
    // few tries, up to the first error.
    for (int i = 0; i < 5 && written >= 0; ++i)
        written = NLWriteNBytes(there, sent);
    EXPECT_EQ(written, network_error::connection_reset);
    EXPECT_EQ(NLServerClose(server), 0);
    EXPECT_LT(NLClientConnect(client, place, here), 0);
    EXPECT_EQ(here.socket, -1);
}

TEST(Network, a_datagram_is_answered_to_its_sender)
{
    std::int32_t tcp_port = 0;
    std::int32_t udp_port = 0;
    ASSERT_EQ(NLCheckPortRange(20'000, 5'000, tcp_port, udp_port), 0);
    // The two ports are neighbours, with the UDP one below. A range of none has no pair, nor has
    // one that starts at 65535, the last port; both results are then -1.
    EXPECT_EQ(tcp_port, udp_port + 1);
    EXPECT_EQ(NLCheckPortRange(20'000, 0, tcp_port, udp_port), network_error::no_free_ports);
    EXPECT_EQ(NLCheckPortRange(65'535, 1, tcp_port, udp_port), network_error::no_free_ports);
    EXPECT_EQ(tcp_port, -1);

    NLServer server;
    ASSERT_EQ(NLServerOpen(server, network_kind::udp, 0, 0, Blocking::yes), 0);
    NLConnection listening, asking;
    // With datagrams there is nobody to wait for: this answers before any client exists.
    ASSERT_EQ(NLServerAccept(server, listening), 0);
    NLAddress place;
    ASSERT_EQ(NLStringToAddress(network_kind::udp, "127.0.0.1:" + std::to_string(server.port), place), 0);
    ASSERT_EQ(NLClientConnect({network_kind::udp, Blocking::yes}, place, asking), 0);
    Bytes word(4, std::byte {1});
    Bytes heard(10);
    EXPECT_EQ(NLWrite(asking, word), 4);
    EXPECT_EQ(NLRead(listening, heard), 4);
    // The answer goes to the sender of the datagram just read, so the read has to come first.
    EXPECT_EQ(NLWrite(listening, std::span(word).first(2)), 2);
    EXPECT_EQ(NLRead(asking, heard), 2);
}

TEST(Network, this_machine_is_among_its_interfaces)
{
    // Counts on the loopback interface being up.
    std::vector<NLInterface> interfaces;
    const Result count = NLOpenInterfaceList(interfaces);
    EXPECT_EQ(count, std::ssize(interfaces));
    EXPECT_TRUE(std::ranges::any_of(
        interfaces, [](const NLInterface& one) { return NLAddressToString(one.address) == "127.0.0.1"; }));
}
