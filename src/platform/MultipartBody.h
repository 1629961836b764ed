#pragma once
#include <string>
#include <string_view>

// Writes the body of a POST request that uploads files. Add all parts, and then call PrepareFormData() once. The
// request needs `Header` among its headers.
class MultipartBody {
public:
    static inline const std::string Boundary = "---------------------------clientupload1";
    static inline const std::string Header = "Content-Type: multipart/form-data; boundary=" + Boundary;

    void AddFormField(std::string_view FieldName, std::string_view FieldValue);
    void AddFile(std::string_view FieldName, std::string_view FileName, std::string_view FileContent,
                 std::string_view ContentType);
    void AddStreamFile(std::string_view FieldName, std::string_view FileName, std::string_view FileContent);
    void PrepareFormData();
    const std::string& GetFormData() const { return body_; }

private:
    std::string body_;
};
