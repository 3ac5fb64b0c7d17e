/*
 * Checks serial ports on pairs of pseudo-terminals that socat joins, so no hardware is needed. One
 * test uses the direct calls, one the transfers in the background, and the last lists ports from a
 * made-up device folder. Bytes take a moment to cross, which is why arrivals are awaited with
 * comes_true.
 */
#include "kt4/devices/async_port.h"
#include "kt4/devices/serial_port.h"
#include "tests/devices/outside.h"

#include <gtest/gtest.h>

#include <fstream>
#include <termios.h>

using namespace devices;

TEST(SerialPorts, take_their_settings_and_hand_bytes_over)
{
    // Declared before the ports so that it is destroyed after them.
    const Cable cable;
    SEExtPort near;
    SEExtPort far;
    ASSERT_EQ(SENamedConfigure(near, false, cable.near, 19200, 0, 0, 2), 0);
    ASSERT_EQ(SENamedConfigure(far, false, cable.far, 0, 0, 0, 0), 0);
    ASSERT_TRUE(SEOpen(near).ok() && SEOpen(far).ok());
    termios set {};
    ASSERT_EQ(SEFlowControl(near, flow::xon_input | flow::xon_output), 0);
    // Replaces the setting before it rather than adding to it: the flags read back below have
    // CRTSCTS, but no IXON or IXOFF.
    ASSERT_EQ(SEFlowControl(near, flow::cts_output), 0);
    tcgetattr(near.device, &set);
    EXPECT_EQ(cfgetospeed(&set), static_cast<speed_t>(B19200));
    EXPECT_TRUE((set.c_cflag & CSTOPB) && (set.c_cflag & CRTSCTS) && !(set.c_iflag & (IXON | IXOFF)));

    EXPECT_EQ(SEGetc(far), would_block);
    EXPECT_EQ(SEGetcTimed(far, 1), timed_out);
    EXPECT_EQ(SEClearInbound(far, 2), -1);
    // A terminal that isn't raw could turn the return into a line feed, and 0xFF read as a signed
    // char would be -1, like an error.
    ASSERT_EQ(SEPutnc(near, "\xFF\r"), 2);
    ASSERT_TRUE(comes_true([&] { return SEReady(far) == 2; }));
    EXPECT_EQ(SEPeek(far), 0xFF);
    // Peeking took nothing away, so both bytes are still there.
    EXPECT_EQ(SEReady(far), 2);
    EXPECT_EQ(SEGetc(far), 0xFF);
    EXPECT_EQ(SEGetcTimed(far, 10), '\r');
    SEClose(near);
    // Closing puts the speed back from 19200 to 9600.
    EXPECT_EQ(near.line.speed, 9600);
    EXPECT_EQ(SEPutc(near, 'a'), -EBADF);
}

TEST(SerialPorts, a_transfer_in_the_background_is_whole_or_timed_out)
{
    const Cable cable;
    AsynSerialPort near;
    AsynSerialPort far;
    ASSERT_TRUE(AsynSerialOpen(near, cable.near, {}).ok() && AsynSerialOpen(far, cable.far, {}).ok());
    std::string sent(200'000, '\0');  // more than the line takes at once
    for (std::size_t i = 0; i < sent.size(); ++i)
        sent[i] = static_cast<char>(i * 7);
    std::string received(sent.size(), '\0');
    AsynSerialSetTimeouts(far, 20'000, 0);
    // Has to return at once: nobody reads yet, and a send that waited would never reach the read
    // below.
    ASSERT_EQ(AsynSerialSend(near, sent, Transfer::in_background), 0);
    EXPECT_EQ(AsynSerialRead(far, received, Transfer::waited_for), 0);
    EXPECT_TRUE(received == sent);
    // The sender may notice its end a little after the last byte has been read.
    EXPECT_TRUE(comes_true([&] { return near.send_state == 0; }));
    AsynSerialSetTimeouts(far, 100, 0);
    EXPECT_EQ(AsynSerialReadByteSync(far), timed_out);
}

TEST(SerialPorts, the_list_has_only_real_ones)
{
    Scratch terminals;
    for (const char* folder : {"ttyS0/device", "ttyS1/device", "ttyUSB0/device", "ttyACM0/device", "tty1"})
        std::filesystem::create_directories(terminals / folder);
    std::ofstream(terminals / "ttyS0/type") << 4;
    // Type 0 keeps ttyS1 out of the list although it has a device entry; tty1 is left out as it
    // has none.
    std::ofstream(terminals / "ttyS1/type") << 0;
    const auto listed = [&](PortKind kind) {
        std::string all;
        // The callback adds the path and answers 0, with which the walk goes on.
        WalkThruSerialPorts(
            kind, [&](const std::string&, const std::string& path) { return all += path + " ", 0; },
            terminals / "");
        return all;
    };
    EXPECT_EQ(listed(PortKind::rs232), "/dev/ttyS0 /dev/ttyUSB0 ");
    EXPECT_EQ(listed(PortKind::any), "/dev/ttyACM0 /dev/ttyS0 /dev/ttyUSB0 ");
}
