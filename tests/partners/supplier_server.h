// The supplier's web service on this machine, with a folder of its answers: see supplier_server.py.
#pragma once

#include "norvo/exchange/link_settings.h"
#include "tests/transfers/file_server.h"

// Tests lay down answers with has, choose a behaviour with is, and read back with noted what the
// server has written into the same folder.
class SupplierServer {
public:
    SupplierServer()
        : server("/usr/bin/python3 " + beside_tests("partners/supplier_server.py") + " "
            + scratch.folder.string() + " >" + scratch / "port")
    {
        // The server writes its port when it has one. Waiting for the line end keeps a
        // half-written number from being read; pop_back then drops it from the host.
        comes_true([this] { return contents_of(scratch / "port").ends_with('\n'); });
        host = "127.0.0.1:" + contents_of(scratch / "port");
        host.pop_back();
    }

    std::string file(const std::string& name) const { return (scratch.folder / name).string(); }
    void has(const std::string& name, std::string_view text) const
    {
        write_text(scratch.folder / name, text);
    }
    void is(std::string_view mood) const { has("mood", mood); }
    std::string noted(const std::string& name) const { return contents_of(scratch.folder / name); }
    std::string last_request() const
    {
        const std::string all = noted("asked");
        // The search starts before the final line end, so the last line is found and returned with
        // its own line end.
        const std::size_t before = all.size() < 2 ? all.npos : all.rfind('\n', all.size() - 2);
        return all.substr(before == all.npos ? 0 : before + 1);
    }

    // As a firm agrees with him
    void agree(norvo::LinkSettings& settings) const
    {
        using Line = norvo::LinkSettings;
        settings.set(Line::customer_code, "123456");
        settings.set(Line::access_code, "segreto");
        settings.set(Line::http_host, host);
        settings.set(Line::availability_path, "/disp/");
        settings.set_digit(Line::download_channel, '2');
        settings.set_digit(Line::order_way, '3');
    }

private:
    // Must stand before server, whose command needs the folder; it is also destroyed after it,
    // when the process is done with the files.
    const Scratch scratch;

public:
    std::string host;

private:
    Server server;
};
