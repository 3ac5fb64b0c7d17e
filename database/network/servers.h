// A client's side of the network: finding a server, and making it the place where the next log-in goes. From
// then on the calls of database/client.h are the same as at the server.
#pragma once

#include "database/client.h"
#include "database/network/meeting.h"
#include "database/network/traffic.h"
#include "database/visitors.h"
#include "rules/record.h"

struct server_record : database::FoundServer {
    std::uint16_t second_port = 0;  // tried when the first doesn't answer
    std::string fingerprint;        // of the key that it must have
    database::OwnProof proof {};
};

// The client's part of the program's configuration: its port and its patience.
Result ZRTClientSetConfPGM(ConstBytes configuration);

// Searches for some three seconds at most; `go_on` is called now and then, and may end it.
std::vector<server_record> ZRTGetServerList(int most, const std::function<bool()>& go_on);
void ZRTSetServer(const server_record* server);  // none: the engine of this program

// Each line of the answer ends with a zero byte; answers how many there are.
Result ZRTClientEXECMD(std::string_view command, DDS& answer);

namespace database {

// Asks the server for its key and fills in the fingerprint, and the port that answered. Whether that key is
// the right one is for the caller to say.
Result meet_server(server_record& server);
// Whether it has the key in that file, and so is this account's own: it will know its user too.
bool is_own_server(server_record& server, const std::string& key_file);

// After session_ended: a new session on the same server. It takes the old one's place if `is_the_same` finds
// there what the program works in; else everything stays as it was.
Result begin_anew(const std::function<Result()>& is_the_same);

// After answer_lost. The fate is 0 when the write was not stored and may be repeated, stored_already, or why
// the server can't be asked; answer_lost: nobody will ever know.
std::int32_t last_lost_write();
Result fate_of_write(std::int32_t write);

// Asked before the status, which it fetches beside: whoever is typing goes on meanwhile. False: it isn't here
// yet.
bool server_is_answering();
bool server_is_away();  // as far as is known; a session that has ended is told otherwise

// Before these cards are read one by one, in this order: a client then waits once for many of them.
void will_read_cards(Code archive, std::span<const std::int32_t> numbers);
// The same for records that are looked for by a key, or for their rows, as ZRTKey2RecSpec answers them.
enum class Sought { record, row };
void will_find(Code archive, int key, ConstBytes value, Sought sought = Sought::record);
template <class Of> void will_find(const KeyValue<Of>& key)
{
    will_find(Of::code, key.number, key.bytes());
}
// For one that record_by_id reads.
void will_read_record(Code archive, std::int32_t number);
// For searches, as ZRTFindPartialKeys makes them.
void will_search(Code archive, int key, ConstBytes value, int from_start);
// And for walks through all that have a value: the rows of several documents, say.
void will_walk(Code archive, int key, ConstBytes value);
template <class Of> void will_scan(const KeyValue<Of>& key)
{
    will_walk(Of::code, key.number, key.bytes());
}

Traffic traffic();  // of this thread's session so far

}
