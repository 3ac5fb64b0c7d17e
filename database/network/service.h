// The service through which other programs work in the archive that is open here. It has threads of its own:
// nothing that this program's user does keeps them waiting, but a transaction.
#pragma once

#include "database/client.h"
#include "database/network/meeting.h"
#include "database/visitors.h"

namespace database {

struct ServiceSettings {
    std::uint16_t port = service_port(0);
    Reach reach = Reach::this_machine;  // then other accounts of this machine don't get in either
    Capacity capacity;
    // After so long without a word a client's connection is taken for broken.
    std::chrono::milliseconds silence_in_transaction = std::chrono::seconds(20);
    std::chrono::milliseconds silence = std::chrono::seconds(180);
};

// A running service follows at once; those who are connected stay.
Result configure_service(const ServiceSettings& settings);
// Whatever the settings say, only the account that holds the archive gets in until this is taken back.
Result keep_others_out(bool out);
bool service_is_listening();
Result own_fingerprint(std::string& fingerprint);

// While it lives nobody gets in, and whoever is inside has lost his line.
class ClosedDoor {
public:
    ClosedDoor();
    ~ClosedDoor();
    ClosedDoor(const ClosedDoor&) = delete;
    ClosedDoor& operator=(const ClosedDoor&) = delete;
};

}

// The same from the server's part of the program's configuration.
Result ZRTServerSetConfPGM(ConstBytes configuration);
// The key is made in that file when it is first needed. After port_in_use the service runs, but nobody can
// reach it until it is configured anew.
Result ZRTServerStartService(const std::string& key_file);
Result ZRTServerStopService(int);
