// This program as the server of others: its service, and how it sends them away.
#pragma once

#include <chrono>
#include <optional>

namespace norvo {

// The database's client and server follow the program's configuration.
void hand_over_configuration();

// From the opening of a company until it closes; a client and a single user serve nobody. It begins in the
// first idle moment: nobody waits for it before his first key.
void start_service();
void begin_due_service();
void stop_service();

// The network is opened to one archive at a time: who opens another one is asked, once.
void ask_about_colleagues();  // if there is something to ask
bool colleagues_are_let_in();

int get_real_num_clients();  // beside this program; 0 in a client

// What happens once no other client is left.
enum class WhenAlone { nothing = 1, close_company, quit };

// At its end all clients are asked to leave.
void start_countdown(std::chrono::minutes length, WhenAlone then);
void stop_countdown();
std::optional<std::chrono::seconds> countdown_left();
void follow_countdown();  // in the outermost loop

}
