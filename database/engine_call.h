// One call from the program to the engine, in the bytes that another machine would send too.
#pragma once

#include "database/protocol.h"

#include <algorithm>

namespace database {

// Its buffers are kept from call to call: ask for the answer before the next one.
class EngineCall {
public:
    EngineCall(std::int32_t operation, Code archive, std::int32_t record = 0)
    {
        header.archive = archive;
        header.operation = operation;
        header.record = record;
        sent().resize(request::header_length);
    }
    EngineCall(Ask operation, Code archive = 0, std::int32_t record = 0)
        : EngineCall(static_cast<std::int32_t>(operation), archive, record)
    {
    }

    EngineCall& with(std::int32_t key, std::int32_t value = 0, std::int32_t other = 0)
    {
        header.key = key;
        header.value = value;
        header.other = other;
        return *this;
    }

    Result send(ConstBytes data = {})
    {
        sent().insert(sent().end(), data.begin(), data.end());
        write_header(header, sent());
        const Result result = deliver(sent(), received());
        header = read_header(received());
        return result;
    }

    ConstBytes data() const { return ConstBytes(received()).subspan(request::header_length); }

    // Copies as much of the answer as the caller has room for.
    void give(RecordBytes record, std::size_t start = 0) const
    {
        const auto from = data().subspan(std::min(start, data().size()));
        std::copy_n(from.begin(), std::min(from.size(), record.size()), record.begin());
    }

    Result append_to(DDS& buffer) const
    {
        return DDSStuff(buffer, data().data(), static_cast<std::int32_t>(data().size()));
    }

    Header header;

private:
    static std::vector<std::byte>& sent()
    {
        static thread_local std::vector<std::byte> bytes;
        return bytes;
    }
    static std::vector<std::byte>& received()
    {
        static thread_local std::vector<std::byte> bytes;
        return bytes;
    }
};

}
