// How this process works with its company.
#pragma once

namespace norvo {

enum class ProcessMode {
    client = 0,  // the archive is on a server
    single = 2,  // it is here, and nobody else gets in
    server = 3,  // it is here, and others may join
};

inline ProcessMode process_mode = ProcessMode::server;

inline ProcessMode ZRTGetMode()
{
    return process_mode;
}

inline bool holds_the_archive()
{
    return process_mode != ProcessMode::client;
}

}
