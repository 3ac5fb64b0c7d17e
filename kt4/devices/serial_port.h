// A serial port that is driven from the calling thread. Time limits are tenths of a second; 0 = none.
#pragma once

#include "kt4/devices/serial_line.h"

#include <optional>
#include <span>
#include <string_view>

// Closes with it, dropping what is still to be sent.
struct SEExtPort {
    SEExtPort() = default;
    ~SEExtPort();
    SEExtPort(const SEExtPort&) = delete;
    SEExtPort& operator=(const SEExtPort&) = delete;

    int device = -1;
    std::string path;
    devices::LineSettings line;
    devices::Handshake handshake;
    std::optional<unsigned char> pushed_back;
    bool senses_carrier = false;
};

namespace flow {
inline constexpr int xon_input = 1;
inline constexpr int xon_output = 2;
inline constexpr int dtr_input = 4;
inline constexpr int cts_output = 8;
}

// An empty path, and values of 0, leave what is set. An open port takes the settings at once with `apply`.
Result SENamedConfigure(
    SEExtPort& port, bool apply, std::string_view path, int speed, int data_bits, char parity, int stop_bits);
Result SEOpen(SEExtPort& port);
Result SEReset(SEExtPort& port);
// When all is sent, and a second more for the device. The settings are the usual ones again; the path stays.
void SEClose(SEExtPort& port);

Result SEFlowControl(SEExtPort& port, int bits);  // flow
Result SEEnableXon(SEExtPort& port, int bits);    // each of these two leaves the other's bits
Result SEEnableCTS_DTR(SEExtPort& port, int bits);
Result SESetHandShake(SEExtPort& port, const devices::Handshake& handshake);
Result SESetDTR(SEExtPort& port, bool up);
Result SEGetDCD(SEExtPort& port);
Result SEGetCarrier(SEExtPort& port);  // 1 unless the port senses it

Result SEPutc(SEExtPort& port, char byte);                // answers the byte
Result SEPutnc(SEExtPort& port, std::string_view bytes);  // answers how many were taken
Result SEPutcTimed(SEExtPort& port, char byte, int limit);
bool SEBusy(SEExtPort& port);  // it can't take a byte now
int bytes_unsent(SEExtPort& port);
Result SEClearOutbound(SEExtPort& port, int limit);  // waits until it can; -1 at the limit

Result SEGetc(SEExtPort& port);  // would_block when none is waiting
Result SEGetcTimed(SEExtPort& port, int limit);
Result SEGetnc(SEExtPort& port, std::span<char> bytes);  // answers how many came
int SEPeek(SEExtPort& port);                             // -1 when none is waiting
Result SEReady(SEExtPort& port);                         // how many are
Result SEClearInbound(SEExtPort& port, int limit);  // drops them until the line is quiet; -1 at the limit
