// Stands in for a server: a folder, whose n-th call fails or breaks off in the middle of its file. Whatever
// transfers meanwhile goes there.
#pragma once

#include "kt4/transfers/transfers.h"
#include "tests/transfers/file_server.h"

#include <atomic>

class FolderTransfers final : public Transfers {
public:
    explicit FolderTransfers(std::filesystem::path folder)
        : folder(std::move(folder))
    {
        install_transfers(this);
    }
    ~FolderTransfers() override { install_transfers(nullptr); }

    std::atomic<int> calls = 0;
    int failing = 0;  // the call that does nothing
    int cut = 0;      // the call that ends after half a file, or whose answer is lost
    int killing = 0;  // the call whose answer the program doesn't live to see
    struct Killed { };

    Result get(const Kt2InetSession&, const std::string& path, const Take& take) override
    {
        return attempt([&](bool whole) -> Result {
            if (!std::filesystem::exists(folder / path))
                return file_error::not_found;
            const std::string text = contents_of(folder / path);
            return take(std::as_bytes(std::span(text).first(whole ? text.size() : text.size() / 2)));
        });
    }
    Result put(const Kt2InetSession&, const FileSpec& file, const std::string& path) override
    {
        return attempt([&](bool whole) -> Result {
            const std::string text = contents_of(file);
            write_text(
                folder / path, std::string_view(text).substr(0, whole ? text.size() : text.size() / 2));
            return 0;
        });
    }
    Result rename(const Kt2InetSession&, const std::string& from, const std::string& to) override
    {
        return attempt([&](bool) -> Result {
            if (std::filesystem::exists(folder / to))
                return transfer_error::refused;  // as some servers do
            std::error_code error;
            std::filesystem::rename(folder / from, folder / to, error);
            return error ? transfer_error::refused : 0;
        });
    }
    Result remove(const Kt2InetSession&, const std::string& path) override
    {
        return attempt([&](bool) -> Result {
            return std::filesystem::remove(folder / path) ? 0 : transfer_error::refused;
        });
    }
    Result names(const Kt2InetSession&, const std::string& within, std::vector<std::string>& names) override
    {
        return attempt([&](bool) -> Result {
            if (!std::filesystem::exists(folder / within))
                return transfer_error::refused;
            for (const auto& entry : std::filesystem::directory_iterator(folder / within))
                names.push_back(entry.path().filename());
            return 0;
        });
    }

private:
    template <class Work> Result attempt(const Work& work)
    {
        const int call = ++calls;
        if (call == failing)
            return transfer_error::no_connection;
        const Result done = work(call != cut);
        if (call == killing)
            throw Killed();
        return done.ok() && call == cut ? Result {transfer_error::broken_off} : done;
    }

    const std::filesystem::path folder;
};
