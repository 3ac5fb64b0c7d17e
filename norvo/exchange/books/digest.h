// The digest of a password field in the exported users: enciphered with a checksum, then hashed.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

std::string GetPassword(
    std::string_view text);  // of at most 16 bytes, up to the first zero; 32 hexadecimal digits

std::uint32_t GetCheckSum(std::string_view text);  // with its closing zero, four bytes at a time
void Encrypt(
    std::span<std::uint8_t> buffer);  // in place: whole blocks of 8 bytes, then the rest byte by byte
std::string MD5(std::span<const std::uint8_t> data);
std::string GetHexDump(std::span<const std::uint8_t> data);  // in capitals
