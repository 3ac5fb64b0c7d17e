// Which server a client works on: the one named at its start or in the settings, else one that answers the
// search, else the one in the file HostPP.
#pragma once

#include "database/network/servers.h"

#include <span>

namespace norvo {

// `named` is "host" or "host:port", or empty. A failure has been told, or was the person's own choice.
Result GetServerNum(const std::string& named, server_record& server);
// The one that has this archive file open, whatever the settings name: nobody lands in another, though it may
// have the same name.
Result find_server_of(const std::string& path, server_record& server);
Result XXChooseServer(std::span<const server_record> servers, server_record& chosen);

// Fills in the server's key: the one remembered, or one that the person confirms now. A server with another
// key than the remembered one is refused. A failure has been told.
Result recognise_server(server_record& server);

}
