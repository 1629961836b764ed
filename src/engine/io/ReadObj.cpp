/*
 * Turns a value into AMF bytes in one of three forms and back. The reader gets no hint about the
 * form: it looks at the first bytes and tries raw deflate last.
 */
#include "engine/io/ReadObj.h"

#include "base/amf.h"
#include "base/compress.h"

namespace {

constexpr std::string_view tag = "a2d3";                 // begins a file in the form ObjForm::Tagged
constexpr std::string_view plainStart = "\x0A\x0B\x01";  // begins a file in the form ObjForm::Plain

}  // namespace

Value readOBJ(std::string_view bytes) {
    if (bytes.size() <= 3) return {};
    std::optional<Value> value;
    if (bytes.starts_with(tag)) value = readAmf(bytes.substr(tag.size()));
    else if (bytes.starts_with(plainStart)) value = readAmf(bytes);
    // A matching start isn't proof, as deflated bytes can begin alike, so a failed read goes on to
    // inflating.
    if (value) return *value;
    auto inflated = inflate(bytes, Deflate::Raw);
    return readAmf(inflated ? *inflated : bytes).value_or(Value());
}

std::string writeOBJ(const Value& value, ObjForm form) {
    std::string bytes = writeAmf(value);
    if (form == ObjForm::Deflated) return deflate(bytes, Deflate::Raw);
    return form == ObjForm::Tagged ? std::string(tag) + bytes : bytes;
}
