// Follows its effect, and fades towards its end.
void main() {
    show(modelView * vec4(posAdder, 1.0), 0.5);
    place = vec2(uv.x, 0.5);
    tint.a *= 1.0 - uv.y;
}
