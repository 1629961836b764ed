#include "platform/MultipartBody.h"

void MultipartBody::AddFormField(std::string_view FieldName, std::string_view FieldValue) {
    body_.append("--").append(Boundary).append("\r\nContent-Disposition: form-data; name=\"").append(FieldName);
    body_.append("\"\r\n\r\n").append(FieldValue).append("\r\n");
}

void MultipartBody::AddFile(std::string_view FieldName, std::string_view FileName, std::string_view FileContent,
                            std::string_view ContentType) {
    body_.append("--").append(Boundary).append("\r\nContent-Disposition: form-data; name=\"").append(FieldName);
    body_.append("\"; filename=\"").append(FileName).append("\"\r\nContent-Type: ").append(ContentType);
    body_.append("\r\n\r\n").append(FileContent).append("\r\n");
}

void MultipartBody::AddStreamFile(std::string_view FieldName, std::string_view FileName, std::string_view FileContent) {
    AddFile(FieldName, FileName, FileContent, "application/octet-stream");
}

void MultipartBody::PrepareFormData() { body_.append("--").append(Boundary).append("--"); }
