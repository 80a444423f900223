#pragma once

class KxString;

// Says what replaces each delimited section of a text.
class IKxStringExpandCallback
{
public:
    // The replacement arrives as the section with its delimiters and takes its place with what it holds afterwards.
    virtual bool Expand(const KxString& inner, KxString& replacement, void* pUserData) = 0;

protected:
    ~IKxStringExpandCallback() = default;
};
