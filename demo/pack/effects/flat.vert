// Lies in the plane of its effect, such as on the ground.
void main() {
    float part = age(), seconds = part * mix(life.x, life.y, random.x) / 1000.0;
    vec2 at = flown(seconds) + cornerOf(part, seconds);
    show(modelView * vec4(posAdder + (random.zwx - 0.5) * area + vec3(at, xyz.z), 1.0), part);
}
