# awk -f tools/events.awk -v out=FOLDER HEADER...
# Writes a file FOLDER/.../scriptEvents.cpp for each events.h among the headers. It registers the events by the names
# that scripts use, and the commands that are sent to the server. A file whose content stays the same isn't written, so
# that only the changed folder is compiled again. An event whose declaration has another form than expected is an error,
# because it would be missing.
function fail() {
    print without ": an event is declared as Event{\"name\"}, a command as Event{\"name\", 123456}" > "/dev/stderr"
    failed = 1
    exit 1
}
{ kind = $1 == "enum" && $2 == "class" ? 3 : 2 }
/^(struct|class|enum) .*[{]/ { definedIn[$kind] = FILENAME }
FILENAME !~ /\/events\.h$/ { next }
FNR == 1 { folders[++count] = substr(FILENAME, 1, length(FILENAME) - length("events.h")) }
/^(struct|class|enum) .*;$/ { sub(/;$/, "", $kind); carried[count] = carried[count] " " $kind }
/CommandOf</ { sends[count] = 1 }
/^inline constexpr (Event|Command)Of</ {
    if (without) fail()
    without = FILENAME ":" FNR
}
match($0, /[A-Za-z0-9_]+[{]("[A-Za-z0-9_]+"(, [0-9]+)?[}].*)?$/) {
    without = ""
    name = substr($0, RSTART)
    sub(/[{].*/, "", name)
    raised[count] = raised[count] "    Events::" name ",\n"
    rows[count] = rows[count] "    {Events::" name ", \"" FILENAME ":" FNR "\"},\n"
}
END {
    if (failed) exit 1
    if (without) fail()
    for (i = 1; i <= count; ++i) {
        array = "of" folders[i]
        gsub(/[^A-Za-z0-9]/, "_", array)
        text = "#include \"" folders[i] "events.h\"\n"
        split("", isIncluded)
        many = split(carried[i], names, " ")
        for (j = 1; j <= many; ++j) {
            header = definedIn[names[j]]
            if (header && !isIncluded[header]++) text = text "#include \"" header "\"\n"
        }
        if (sends[i]) text = text "#include \"net/Commands.h\"\n"
        text = text "#include \"script/DeclaredEvent.h\"\n\n" \
               "namespace {\n\nconst DeclaredEvent " array "[] = {\n" rows[i] "};\n"
        if (sends[i]) text = text "const Commands::Row sent" array "[] = {\n" raised[i] "};\n"
        text = text "\n}  // namespace\n"
        file = out "/" folders[i] "scriptEvents.cpp"
        old = ""
        while ((getline line < file) > 0) old = old line "\n"
        close(file)
        if (old != text) printf "%s", text > file
    }
}
