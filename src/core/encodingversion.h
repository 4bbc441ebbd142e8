#pragma once

/// Versions of the binary model format. New files have the current one; readers leave out what
/// the version of an older file did not have.
enum EncodingVersion : int {
    EncodingVersion0 = 0,
    EncodingVersion1 = 1,
    EncodingVersion2 = 2,
    EncodingVersion3 = 3,
    CurrentEncodingVersion = EncodingVersion3,
};
